#pragma once

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Layout.h"
#include "engine/services/GamesPlatform.h"
#include "engine/toolkit/Label.h"
#include "engine/web/WebRequest.h"
#include "game/net/session/NetworkManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "json/Parser.h"
#include "tests/game/app/AppTest.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerProcess.h"

// The packaged game, from the first frame to the first scene.
class BootTest : public AppTest {
 protected:
  BootTest() {
    std::filesystem::remove_all(folder.Path() + "/package");
    std::filesystem::create_directories(folder.Path() + "/package/StreamingAssets");
    std::filesystem::create_directory_symlink(built + "/Resources", folder.Path() + "/package/Resources");
    // Forgets the sign-in of an earlier test in the same process.
    SocialAuth::HasAuthedThisSession = SocialAuth::HasPendingSocialAuth = false;
    GamesPlatform::SignOut();
    GamesPlatform::SetAccepting(true);
  }
  // Copies the package's start-up files, and sets this port for the server.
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
    // On a busy machine, files and requests on other threads take longer.
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    for (int frames = 0; frames < 3000 || std::chrono::steady_clock::now() < patience; ++frames) {
      if (condition()) return true;
      Step(seconds);
    }
    return false;
  }
  static bool IsBooted() {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    return app && app->HasGottenThroughLoad() && !app->GetFullscreenFadeToColor()->IsFading();
  }
  // Replaces one of the package's built-in data files.
  void ReplaceData(const std::string& name, const std::string& text) const {
    namespace fs = std::filesystem;
    const fs::path resources = folder.Path() + "/package/Resources";
    if (fs::is_symlink(resources)) {
      fs::remove(resources);
      fs::create_directories(resources);
      for (const fs::directory_entry& entry : fs::directory_iterator(built + "/Resources")) {
        const fs::path here = resources / entry.path().filename();
        if (here.filename() == "Data") {
          fs::copy(entry, here);
        } else {
          fs::create_symlink(entry, here);
        }
      }
    }
    Write("package/Resources/Data/" + name + ".json", text);
  }

  static Ref<Label> LabelThatSays(const std::string& text) {
    for (const Ref<Label>& label : World::FindAll<Label>()) {
      if (label->Text() == text) return label;
    }
    return nullptr;
  }
  // Waits for the text and taps on it. If something else covers it, that gets the tap.
  void TapWhatSays(const std::string& text) {
    ASSERT_TRUE(Until([&] { return LabelThatSays(text) != nullptr; })) << "nothing says " << text;
    for (int frames = 0; frames < 20; ++frames) Step(0.02f);
    const Ref<Camera> camera = App().GetUIManager().GetOrCreateUIRootNode()->Get<Camera>();
    Input::Tap(Vec2(camera->WorldToScreen(LabelThatSays(text)->Owner().Position())));
    for (int frames = 0; frames < 3; ++frames) Step(0.02f);
  }

  const std::string built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
};

// Adds the real server. It always starts on the same day, because tournaments and events depend on the week.
class ServedBootTest : public BootTest {
 protected:
  // The name of a file in content/server/players/, and changes: R"({"Level": 12, "Currencies": {...}})".
  explicit ServedBootTest(const std::string& player = "new", const std::string& changes = "{}");
  ~ServedBootTest() override;
  void Boot() {
    Scene::Load("StartScene");
    ASSERT_TRUE(Until(IsBooted));
  }
  // Starts the application with an empty scene in place of the hub.
  static void StartWithoutHub() {
    const auto start = R"({"components": [{"class": "AppProxy", "defaultState": "EmptyState"}]})";
    // Calls from outside the game find the object by this name.
    Object::Copy(*Layout::Read(Json::Parser::Parse(start), "AppProxy"))->SetName("AppProxy");
  }

  // --- pictures
  // Reports Screen::Flaws as failures at 16:9, 4:3 and 20:9, and saves a picture of each.
  void Look(const std::string& name);
  // Saves NAME-1280x720.png in the folder given by OSTREL_PICTURES. Without it, nothing is drawn.
  void KeepPicture(const std::string& name, int32_t width = 1280, int32_t height = 720);

  static constexpr int64_t aThursday = 1798113600;  // at noon, after the start of the arena's week

  ServerProcess server;

 private:
  void Resize(int32_t width, int32_t height);
  std::string PlayerFile(const std::string& name, const std::string& changes) const {
    const Json::Value player = Json::Parser::ParseFile(built + "/Data/server/players/" + name + ".json");
    ChangedWorld::Merge(player, Json::Parser::Parse(changes));
    Write("player.json", Json::Writer::Write(player, false));
    return folder.Path() + "/player.json";
  }
};
