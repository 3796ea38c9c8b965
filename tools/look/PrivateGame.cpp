#include "tools/look/PrivateGame.h"

#include <filesystem>

#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/objects/World.h"
#include "engine/web/WebRequest.h"
#include "game/common/OstrelApp.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "tools/look/Rehearsal.h"

namespace fs = std::filesystem;

PrivateGame::PrivateGame() : _server("ready", ServerProcess::Content::Whole), _built(Resources::Package()) {
  PointPackageAtServer();
  fs::create_directories(_server.Folder() + "/device/cache");
  Device::SetFolders(_server.Folder() + "/device", _server.Folder() + "/device/cache");
  Scene::Load("StartScene");
  Rehearsal(&Step).Await("the hub", [] {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    return app && app->HasGottenThroughLoad() && SkyholmUIController::GetActive() && !app->IsBusyConnecting();
  });
}

PrivateGame::~PrivateGame() {
  World::Reset();
  Device::SetFolders("", "");
  Resources::SetPackage(_built);
}

// Makes a package that differs from the built one only in the server's port.
void PrivateGame::PointPackageAtServer() const {
  const fs::path package = _server.Folder() + "/package";
  fs::create_directories(package / "StreamingAssets");
  fs::create_directory_symlink(_built + "/Resources", package / "Resources");
  const std::string usual = "127.0.0.1:7420", here = "127.0.0.1:" + std::to_string(_server.Port());
  for (const fs::directory_entry& file : fs::directory_iterator(_built + "/StreamingAssets")) {
    std::string text = ReadFile(file.path()).value();
    for (size_t at = 0; (at = text.find(usual, at)) != text.npos; at += here.size())
      text.replace(at, usual.size(), here);
    WriteFile(package / "StreamingAssets" / file.path().filename(), text);
  }
  Resources::SetPackage(package);
}

void PrivateGame::Step() {
  if (WebRequest::AnyUnderWay()) WebRequest::Await(Frame);
  World::Frame(Frame);
}
