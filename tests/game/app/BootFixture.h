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

// The game as it is delivered, on its way from the first frame to the first scene.
class BootTest : public AppTest {
 protected:
  BootTest() {
    std::filesystem::remove_all(folder.Path() + "/package");
    std::filesystem::create_directories(folder.Path() + "/package/StreamingAssets");
    std::filesystem::create_directory_symlink(built + "/Resources", folder.Path() + "/package/Resources");
    // What the process remembers of an earlier test's sign-in.
    SocialAuth::HasAuthedThisSession = SocialAuth::HasPendingSocialAuth = false;
    GamesPlatform::SignOut();
    GamesPlatform::SetAccepting(true);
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
    // What is read or asked on other threads takes its time on a busy machine.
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
  // The package has this in place of one of its built-in data files.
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
  // With a finger, once it is there: what lies under something else does not hear of it.
  void TapWhatSays(const std::string& text) {
    ASSERT_TRUE(Until([&] { return LabelThatSays(text) != nullptr; })) << "nothing says " << text;
    for (int frames = 0; frames < 20; ++frames) Step(0.02f);
    const Ref<Camera> camera = App().GetUIManager().GetOrCreateUIRootNode()->Get<Camera>();
    Input::Tap(Vec2(camera->WorldToScreen(LabelThatSays(text)->Owner().Position())));
    for (int frames = 0; frames < 3; ++frames) Step(0.02f);
  }

  const std::string built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
};

// The same with the real server behind it, always on the same day: tournaments and events go by the week.
class ServedBootTest : public BootTest {
 protected:
  // One of content/server/players/, and what is to be different: R"({"Level": 12, "Currencies": {...}})".
  explicit ServedBootTest(const std::string& player = "new", const std::string& changes = "{}");
  ~ServedBootTest() override;
  void Boot() {
    Scene::Load("StartScene");
    ASSERT_TRUE(Until(IsBooted));
  }
  // The application, on its way to an empty scene in place of the hub.
  static void StartWithoutHub() {
    const auto start = R"({"components": [{"class": "AppProxy", "defaultState": "EmptyState"}]})";
    // What comes from outside finds it by its name.
    Object::Copy(*Layout::Read(Json::Parser::Parse(start), "AppProxy"))->SetName("AppProxy");
  }

  // --- eyes
  // At 16:9, 4:3 and 20:9: fails for Screen::Flaws, and keeps a picture.
  void Look(const std::string& name);
  // As NAME-1280x720.png in the folder that OSTREL_PICTURES names; without it nothing is drawn.
  void KeepPicture(const std::string& name, int32_t width = 1280, int32_t height = 720);

  static constexpr int64_t aThursday = 1798113600;  // at noon, when the week of the arena has begun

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
