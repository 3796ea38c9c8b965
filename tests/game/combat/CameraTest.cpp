#include "engine/drawing/Camera.h"
#include "game/combat/view/camera/CombatAbilityCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraOffsetStrategy.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "tests/engine/Fixtures.h"

namespace {

using Mode = CombatCamera::Key;

class CombatCameraTest : public WorldTest {
 protected:
  CombatCameraTest() {
    view.fieldOfView = 40;
    camera.defaultStrategy = &zoom;
    node.Owner().SetPosition({10, 0, 0});
    node.fov = 20;
    Frames(1);
  }

  Object& object = *Object::Create();
  Camera& view = object.Add<Camera>();
  CombatCamera& camera = object.Add<CombatCamera>();
  CombatCameraZoomStrategy& zoom = object.Add<CombatCameraZoomStrategy>();
  CombatCameraOffsetStrategy& offset = object.Add<CombatCameraOffsetStrategy>();
  CombatCameraNode& node = Object::Create()->Add<CombatCameraNode>();
  int calls = 0;
  const Action<> count = [this] { ++calls; };
};

TEST_F(CombatCameraTest, RefusedSwitchesChangeNothing) {
  EXPECT_FALSE(camera.SwitchMode(Mode::Procedural));
  EXPECT_EQ(problems, std::vector<std::string>{"Invalid camera mode: Procedural"});

  camera.LockMode(Mode::Offset);
  EXPECT_FALSE(camera.IsLocked()) << "only the current one";
  camera.LockMode(Mode::Zoom);
  camera.AppendCallbackToNextModeSwitch(count);
  EXPECT_FALSE(camera.SwitchMode(Mode::Offset));
  EXPECT_EQ(camera.SwitchMode(Mode::Zoom), &zoom);
  EXPECT_EQ(calls, 1);
  camera.UnlockMode(Mode::Zoom);
  EXPECT_EQ(camera.SwitchMode(Mode::Offset), &offset);
}

TEST_F(CombatCameraTest, WritesOnlyWhatHasChangedAndNoLensBehindAFullScreen) {
  object.SetPosition({1, 2, 3});
  Frames(1);
  EXPECT_EQ(object.Position(), Vec3(1, 2, 3));

  camera.blockLateUpdateForCamera(true);
  zoom.Snap(node);
  camera.SetTargetPositionOffset({0, 1, 0});
  Frames(1);
  EXPECT_EQ(object.Position(), Vec3(10, 1, 0));
  EXPECT_EQ(view.fieldOfView, 40);
  camera.blockLateUpdateForCamera(false);
  Frames(1);
  EXPECT_EQ(view.fieldOfView, 20);
}

TEST_F(CombatCameraTest, AZoomMovesFirstAndNarrowsLast) {
  zoom.ZoomIn(node, count);
  Frames(4, 0.125f);
  EXPECT_NEAR(object.Position().x, 5, 0.01f);
  EXPECT_EQ(view.fieldOfView, 40);
  Frames(6, 0.125f);
  EXPECT_NEAR(view.fieldOfView, 20, 0.001f);
  EXPECT_EQ(calls, 1);

  zoom.ZoomIn({0, 0, 0}, {0, 0, 1}, 40, count);
  zoom.Snap(node);
  Frames(20);
  EXPECT_EQ(calls, 1) << "the move that was cut short never reports";
  zoom.ZoomIn({0, 0, 0}, {0, 0, 1}, 40, 0, count);
  Frames(1);
  EXPECT_EQ(object.Position(), Vec3(0)) << "no time at all is at once";
  zoom.Snap(node);
  zoom.ZoomIn({0, 0, 0}, {0, 0, 1}, 40);
  Frames(1, 0.01f);
  EXPECT_NEAR(object.Position().x, 10, 0.1f) << "the move begins at the place of the snap";
  Frames(56, 0.01f);
  EXPECT_NEAR(view.fieldOfView, 20, 1) << "and with its lens";
}

TEST_F(CombatCameraTest, AnOffsetShiftsThePictureUntilItsModeIsLeft) {
  const auto seenAt = [&] { return view.WorldToViewport({0, 0, 10}).x; };
  camera.SwitchMode(Mode::Offset);
  offset.OffsetCamera({0.5f, 0}, 0.3f, count);
  Frames(5);
  EXPECT_NEAR(seenAt(), 0.25f, 0.001f);
  EXPECT_EQ(calls, 1);
  camera.SwitchMode(Mode::Zoom);
  EXPECT_NEAR(seenAt(), 0.5f, 0.001f);
}

TEST_F(CombatCameraTest, AFlightIsEditedWhereItHasKeys) {
  auto& flight = object.Add<CombatAbilityCamera>();
  flight.translateX = flight.translateY = flight.translateZ = Curve({{0, 0}, {1, 2}});
  AnimationCurveVector end = flight.PositionAt(1);
  EXPECT_EQ(end.Resolved(), Vec3(2));
  end.Modify({3, 4, 5});
  EXPECT_EQ(end.Resolved(), Vec3(3, 4, 5));
  EXPECT_EQ(flight.PositionAt(0).Resolved(), Vec3(0));
}

}  // namespace
