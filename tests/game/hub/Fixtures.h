#pragma once

#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "tests/game/app/BootFixture.h"

// A new player who has just arrived in the hub, with the real server behind it.
class HubTest : public ServedBootTest {
 protected:
  void SetUp() override {
    Boot();
    ASSERT_TRUE(Until(IsInHub));
  }
  void TearDown() override { EXPECT_EQ(problems, std::vector<std::string>()); }

  static bool IsAtRest() {
    UIManager& ui = App().GetUIManager();
    return IsBooted() && !App().IsBusyConnecting() && !ui.QueueIsBusy() && !ui.GetFlowManager().Executing();
  }
  static bool IsInHub() { return IsAtRest() && Hud() && !World::FindFirst<CharacterSpawner>()->IsLoading(); }
  static bool IsInRoom() { return IsAtRest() && World::FindFirst<RoomUIController>(); }
  static Ref<SkyholmState> Hub() { return SkyholmState::Current(); }
  static Ref<SkyholmUIController> Hud() { return SkyholmUIController::GetActive(); }
  static Vec3 Eye() { return Camera::Main()->Owner().Position(); }

  void Pass(float seconds) {
    for (float time = 0; time < seconds; time += 0.02f) Step(0.02f);
  }
  bool Says(const std::string& text) {
    return Until([&] { return LabelThatSays(text) != nullptr; });
  }
  static Vec2 PixelOf(const std::string& roomName) {
    const Ref<BoxCollider> place = Hub()->GetRoom(roomName)->Owner().Get<BoxCollider>();
    return Vec2(Camera::Main()->WorldToScreen(place->Owner().ToWorld(place->center)));
  }
  void TapOnRoom(const std::string& roomName) {
    Input::Tap(PixelOf(roomName));
    Pass(0.1f);
  }
  void Drag(Vec2 from, float pixels) {
    constexpr int steps = 20;
    Input::Add({InputEvent::Kind::FingerDown, 0, from});
    for (int step = 0; step < steps; ++step) {
      Step(0.02f);
      Input::Add({InputEvent::Kind::FingerMove, 0, from += Vec2(pixels / steps, 0)});
    }
    Step(0.02f);
    Input::Add({InputEvent::Kind::FingerUp, 0, from});
    Pass(2);
  }
  void Back() {
    Input::Press(Key::Escape);
    Pass(0.5f);
  }
};
