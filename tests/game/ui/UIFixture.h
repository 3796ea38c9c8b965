#pragma once

#include <filesystem>
#include <fstream>

#include "engine/content/Resources.h"
#include "engine/toolkit/Touch.h"
#include "game/shell/BaseApp.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"

// An application with nothing but its event bus.
class BareApp final : public BaseApp {
 public:
  std::string_view AppName() const override { return "Test"; }
  void TriggerTransition(const TransitionInfo&) override {}
};

// A screen that records what happens to it. Its data can make it misbehave.
class TestScreen : public UIElement {
 public:
  static void Describe(Type<TestScreen>& type) { type.Base<UIElement>(); }
  static std::map<std::string, std::string>& All() {
    static std::map<std::string, std::string> all;
    return all;
  }

  void OnEnter(int32_t, const std::any& param) override {
    key = PanelId;
    std::string data;
    if (const auto* text = std::any_cast<std::string>(&param)) data = "(" + *text + ")";
    if (const auto* json = std::any_cast<Json::Value>(&param))
      data = "(" + Json::Writer::Write(*json, false) + ")";
    Say("enter" + data);
    mood = data;
    if (mood == "(throw)") throw std::runtime_error("in");
    if (mood == "(leave)") Close();
  }
  void OnEntered() override { Say("entered"); }
  using UIElement::OnExit;
  void OnExit(int32_t) override {
    Say("exit");
    if (mood == "(cling)") throw std::runtime_error("out");
  }

 private:
  void Say(const std::string& what) { All()[key.empty() ? "test.panels" : key] += what + " "; }
  std::string key, mood;
};
inline const Json::Registered<TestScreen> registeredTestScreen;

// The user interface with a package of small layouts.
template <class Base>
class UITestOn : public Base {
 protected:
  UITestOn() : _package(std::filesystem::temp_directory_path() / ("ui-test-" + std::to_string(getpid()))) {
    Write(
        "Data/UIPrefabPaths.json",
        R"({"test.a": "Screen", "test.b": "Screen", "test.c": "Screen", "test.full": "Full", "test.panels": "Panels",
              "test.missing": "Missing", "test.popup": "Popup", "test.bare": "Bare"})");
    Write(
        "Prefabs/UIRoot.layout.json",
        R"({"components": ["UIRoot"], "children": [{"name": "Camera", "components": ["Camera", "UICamera"]}]})");
    Write("Prefabs/UI/Screen.layout.json", R"({"components": ["TestScreen", "Panel"]})");
    Write("Prefabs/UI/Popup.layout.json", R"({"components": ["PopupBehaviour", "Panel"]})");
    Write("Prefabs/UI/Bare.layout.json", R"({"components": ["Panel"]})");
    Write("Prefabs/UI/Full.layout.json",
          R"({"components": [{"class": "TestScreen", "isFullScreen": true}]})");
    Write("Prefabs/UI/Panels.layout.json",
          R"({"components": ["TestScreen", "Panel"], "children": [
              {"components": [{"class": "Panel", "depth": 3}]},
              {"active": false, "components": [{"class": "Panel", "depth": 2600}]}]})");
    _oldPackage = Resources::Package();
    Resources::SetPackage(_package);
    app.GetEventManager().Setup(&app);
    urls.Setup();
    ui.Setup(app, urls);
    Touch::Listen();  // as the game does when it starts
    TestScreen::All().clear();
  }
  ~UITestOn() override {
    ui.Teardown();
    World::Reset();
    Resources::SetPackage(_oldPackage);
    std::filesystem::remove_all(_package);
  }

  void Write(const std::string& name, const std::string& text) {
    const std::filesystem::path path = _package / "Resources" / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
  // Runs some frames of the application.
  void Update(int frames = 3) {
    for (int i = 0; i < frames; ++i) {
      World::Frame(0.1f);
      app.GetEventManager().Update(&app);
      ui.OnUpdate();
    }
  }
  void PressBack() {
    Input::Press(Key::Escape);
    Update();
  }
  // The open screens, those with the highest priority first.
  std::string Open() {
    std::string keys;
    for (int32_t i = 0; const auto element = ui.GetTendrilManager().PriorityPeekAtCurrentTendril(i); ++i) {
      keys += element->Shadow().PanelId + " ";
    }
    return keys;
  }
  static std::string Said(const std::string& key) { return std::exchange(TestScreen::All()[key], ""); }

  BareApp app;
  URLHandler urls;
  UIManager ui;

 private:
  std::filesystem::path _package;
  std::string _oldPackage;
};
using UITest = UITestOn<WorldTest>;
