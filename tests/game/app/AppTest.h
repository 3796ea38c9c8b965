#pragma once

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Keychain.h"
#include "engine/device/Preferences.h"
#include "game/app/AppProxy.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "tests/engine/Fixtures.h"

// The real application, with a package of a few files, on a device without any saved data.
class AppTest : public WorldTest {
 protected:
  AppTest() {
    Write("package/Resources/Scenes/StartScene.json",
          R"({"children": [{"name": "AppProxy", "components":
                            [{"class": "AppProxy", "defaultState": "EmptyState"}]}]})");
    Write("package/Resources/Data/GamePhases.json",
          R"(["PhaseGameInit", "PhaseAfterUserInit", "LastTestPhase"])");
    Write(
        "package/Resources/Prefabs/UIRoot.layout.json",
        R"({"components": ["UIRoot"], "children": [{"name": "Camera", "components": ["Camera", "UICamera"]}]})");
    Write("package/Resources/Data/UIPrefabPaths.json",
          R"({"genericconfirmation": "Confirm", "genericerror": "Confirm", "popup.ui.basic": "Basic",
              "general.busyConnectionPopup": "System/InputBlocker"})");
    Write(
        "package/Resources/Prefabs/UI/Confirm.layout.json",
        R"({"components": ["Label", {"class": "GenericConfirmController", "title": ":Label", "description": ":Label"}]})");
    Write("package/Resources/Prefabs/UI/Basic.layout.json",
          R"({"components": ["Label", {"class": "BasicPopupHub", "title": ":Label", "content": ":Label",
                "buttonLabel": ":Label", "buttonRoot": "Button", "closeButton": "Button"}],
              "children": [{"name": "Button"}]})");
    for (const char* name : {"GlobalConfig.txt", "envConfig.json", "Strings_Default.txt", "BuildInfo.json",
                             "deviceModelProductMapping.txt"}) {
      Write(std::string("package/StreamingAssets/") + name, "{}");
    }
    Resources::SetPackage(folder.Path() + "/package");
    Device::SetFolders(folder.Path() + "/data", folder.Path() + "/cache");
    Preferences::Reload();
    Keychain::Reload();
    SystemPopups::Clear();
  }
  ~AppTest() override {
    World::Reset();
    SystemPopups::Clear();
    Resources::SetPackage(_packageBefore);
    Device::SetFolders("", "");
    Preferences::Reload();
    Keychain::Reload();
  }

  void Write(const std::string& path, const std::string& text) const {
    WriteFile(folder.Path() + "/" + path, text);
  }
  static void Start() {
    Scene::Load("StartScene");
    const auto isReady = [] {
      return OstrelApp::Instance() && App().GetActivePhase() && App().IsInDeepestPhase();
    };
    for (int i = 0; i < 100 && !isReady(); ++i) Frames(1);
  }
  static OstrelApp& App() { return *OstrelApp::Instance(); }
  static std::vector<std::string> PopupTitles() {
    std::vector<std::string> titles;
    for (const SystemPopups::Popup& popup : SystemPopups::Open()) titles.push_back(popup.request.title);
    return titles;
  }
  static void Press(SystemPopups::Answer answer) {
    SystemPopups::Press(SystemPopups::Open().back().id, answer);
  }

  TemporaryFolder folder;

 private:
  const std::string _packageBefore = Resources::Package();
};
