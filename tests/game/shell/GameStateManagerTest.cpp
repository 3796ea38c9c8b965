#include "game/shell/GameStateManager.h"

#include "tests/game/app/TestApp.h"

namespace {

class TestState final : public OstrelGameState {
 public:
  TestState(std::string& said, std::string name, std::string scene = "")
      : _said(said), _name(std::move(name)) {
    SetSceneID(std::move(scene));
  }
  std::string Name() const override { return _name; }
  void OnStateEntered(const std::any& param) override {
    _said += "+" + _name + (param.has_value() ? std::any_cast<std::string>(param) : "");
  }
  void OnStateExited() override { _said += "-" + _name; }
  void OnUpdate() override { _said += _name; }

 private:
  std::string& _said;
  std::string _name;
};

class GameStateManagerTest : public WorldTest {
 protected:
  GameStateManagerTest() {
    app.Setup();
    states.Setup(app, {&free, &also, &hub, &arena});
  }
  std::string Switch(const std::string& name, std::any param = {}, bool force = false) {
    states.SwitchToState(name, std::move(param), force);
    return Said();
  }
  std::string Said() { return std::exchange(said, "") + std::exchange(app.said, ""); }

  std::string said;
  TestApp app;
  TestState free{said, "free"}, also{said, "also"}, hub{said, "hub", "Hub"}, arena{said, "arena", "Arena"};
  GameStateManager states;
};

TEST_F(GameStateManagerTest, AStateOfThisSceneOrAnyBeginsAtOnce) {
  EXPECT_EQ(Switch("free", std::string("!")), "+free!");
  EXPECT_EQ(Switch("nobody"), "");
  EXPECT_EQ(Switch("free"), "") << "it is current already";
  EXPECT_EQ(Switch("also"), "-free+also");
  states.OnUpdate();
  EXPECT_EQ(Said(), "also");
}

TEST_F(GameStateManagerTest, AnotherSceneIsATransitionWithoutACurrentState) {
  Switch("free");
  EXPECT_EQ(Switch("hub", std::string("?")), "-freeoverride Hub ") << "the boot loads the first scene";
  states.OnUpdate();
  EXPECT_EQ(Said(), "");
  EXPECT_FALSE(states.GetCurrentState());
  app.FinishTransition();
  EXPECT_EQ(Said(), "+hub?");
  EXPECT_EQ(Switch("arena"), "-hubtrigger Arena ");
  app.FinishTransition();
  Said();
  EXPECT_EQ(Switch("free", {}, true), "-arenatrigger  ") << "a forced one always is a transition";
}

TEST_F(GameStateManagerTest, ATransitionThatOutlivesTheManagerEntersNothing) {
  Switch("free");
  Switch("hub");
  app.next.OnTransitionComplete();
  EXPECT_EQ(Said(), "+hub");
  Switch("arena");
  states.Teardown();
  app.next.OnTransitionComplete();
  EXPECT_EQ(Said(), "");
  EXPECT_FALSE(states.GetState<TestState>("hub"));
}

TEST_F(GameStateManagerTest, TeardownLeavesTheState) {
  Switch("free");
  states.Teardown();
  EXPECT_EQ(Said(), "-free");
}

}  // namespace
