#pragma once

#include "engine/web/WebRequest.h"
#include "tests/game/app/AppTest.h"
#include "tests/server/ServerProcess.h"

// The game as it is delivered, on its way from the first frame to the first scene.
class BootTest : public AppTest {
 protected:
  BootTest() {
    std::filesystem::remove_all(folder.Path() + "/package");
    std::filesystem::create_directories(folder.Path() + "/package/StreamingAssets");
    std::filesystem::create_directory_symlink(built + "/Resources", folder.Path() + "/package/Resources");
  }
  // The package's start-up files, with the server at this port.
  void ServeAt(int port) const {
    for (const std::filesystem::directory_entry& file :
         std::filesystem::directory_iterator(built + "/StreamingAssets")) {
      std::string text = ReadFile(file.path()).value();
      const std::string usual = "127.0.0.1:7420", here = "127.0.0.1:" + std::to_string(port);
      for (size_t at; (at = text.find(usual)) != text.npos;) text.replace(at, usual.size(), here);
      Write("package/StreamingAssets/" + file.path().filename().string(), text);
    }
  }
  virtual void Step(float seconds) {
    if (WebRequest::AnyUnderWay()) WebRequest::Await(0.01f);
    World::Frame(seconds);
  }
  template <class F>
  bool Until(F condition, float seconds = 0.02f) {
    for (int frames = 0; frames < 3000; ++frames) {
      if (condition()) return true;
      Step(seconds);
    }
    return false;
  }
  static bool IsBooted() {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    return app && app->HasGottenThroughLoad();
  }

  const std::string built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
};
