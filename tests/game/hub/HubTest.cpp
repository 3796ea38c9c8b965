#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Widget.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/ui/floaters/FloatersUIController.h"
#include "game/ui/framework/UIManager.h"
#include "tests/game/app/BootFixture.h"

namespace {

// A player at the screen, with the real server behind it.
class HubTest : public BootTest {
 protected:
  HubTest() : server("new", ServerProcess::Content::Whole) {
    ServeAt(server.Port());
    Scene::Load("StartScene");
  }

  static bool IsInHub() {
    return IsBooted() && SkyholmUIController::GetActive() && !App().IsBusyConnecting() &&
           !App().GetUIManager().QueueIsBusy();
  }
  static bool IsInRoom() {
    return World::FindFirst<RoomUIController>() && !App().GetUIManager().QueueIsBusy();
  }
  static Ref<SkyholmState> State() { return As<SkyholmState>(App().GetGameStateManager().GetCurrentState()); }

  void TapOnRoom(const char* name) {
    const Ref<BoxCollider> place = State()->GetRoom(name)->Owner().Get<BoxCollider>();
    const Vec3 middle = place->Owner().ToWorld(place->center);
    Input::Tap(Vec2(Camera::Main()->WorldToScreen(middle)));
    for (int32_t frames = 0; frames < 5; ++frames) Step(0.02f);
  }

  ServerProcess server;
};

TEST_F(HubTest, APlayerArrivesWalksIntoARoomAndBack) {
  ASSERT_TRUE(Until(IsInHub));
  const Ref<SkyholmUIController> hud = SkyholmUIController::GetActive();
  EXPECT_EQ(hud->userLevelLabel->Text(), "Level 1");
  EXPECT_EQ(hud->heroPointsLabel->Text(), "2,000");
  EXPECT_TRUE(App().GetUIManager().IsLayerEmpty(UILayerEnums::DefaultScreenLayer)) << "the start is over";
  const Vec3 overview = Camera::Main()->Owner().Position();

  TapOnRoom("GachaMomentRoom");
  EXPECT_EQ(hud->noticeLabel->Text(), "This place opens at level 5.");
  EXPECT_FALSE(State()->GetActiveRoom());

  TapOnRoom("MissionsRoom");
  ASSERT_TRUE(Until(IsInRoom));
  EXPECT_EQ(State()->GetActiveRoom(), State()->GetRoom("MissionsRoom"));
  EXPECT_NE(Camera::Main()->Owner().Position(), overview);

  Input::Press(Key::Escape);
  Step(0.02f);
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_FALSE(State()->GetActiveRoom());
  EXPECT_EQ(Camera::Main()->Owner().Position(), overview);

  Input::Press(Key::Escape);
  Step(0.02f);
  EXPECT_EQ(PopupTitles(), std::vector<std::string>{"Leave Skyholm?"});
  Press(SystemPopups::Answer::Cancel);
  EXPECT_TRUE(SkyholmUIController::GetActive());
  EXPECT_FALSE(World::Quitting());
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(HubTest, FloatersFollowTheirPlaces) {
  ASSERT_TRUE(Until(IsInHub));
  const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>();
  const Ref<Object> place = Object::Create("Place"), flag = Object::Create("Flag"),
                    spark = Object::Create("Spark");
  const Object& eye = Camera::Main()->Owner();
  place->SetPosition(eye.Position() + eye.Forward() * 5.0f);

  const int32_t kept = floaters->BindFloaterToObject(place, flag, 10, false);
  EXPECT_NE(kept, floaters->BindFloaterToObject(place, spark, 3, true));
  EXPECT_EQ(floaters->BindFloaterToObject(nullptr, flag, 10, false), FloatersUIController::noHandle);
  problems.clear();
  Step(0.02f);
  EXPECT_NEAR(glm::length(flag->LocalPosition()), 0, 0.1f) << "in the middle of the view";

  floaters->EnableLayer(3);
  EXPECT_FALSE(flag->ActiveSelf());
  floaters->HideAll();
  EXPECT_FALSE(spark) << "what lasts a moment only does not come back";
  floaters->ShowAll();
  EXPECT_TRUE(flag->ActiveSelf());

  floaters->UnbindFloater(kept);
  const Vec3 left = flag->LocalPosition();
  place->SetPosition(place->Position() + Vec3(1, 0, 0));
  Step(0.02f);
  EXPECT_EQ(flag->LocalPosition(), left);
}

}  // namespace
