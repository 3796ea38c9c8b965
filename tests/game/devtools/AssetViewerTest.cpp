#include "engine/drawing/Light.h"
#include "game/devtools/viewer/AssetViewerController.h"
#include "game/devtools/viewer/AssetViewerManager.h"
#include "game/devtools/viewer/AssetViewerState.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct AssetViewerTest : FightTest {
  AssetViewerManager& Open() {
    App().SwitchToState(AssetViewerState::StateKey);
    Await("the viewer", [] { return State() == AssetViewerState::StateKey; });
    AwaitModel("runa");
    Pass(1);
    return *Viewer();
  }
  static Ref<AssetViewerManager> Viewer() { return World::FindFirst<AssetViewerManager>(); }
  void AwaitModel(const std::string& name) {
    Await(name, [&] {
      return Viewer() && Viewer()->AssetInstance() && Viewer()->AssetInstance()->Name().starts_with(name);
    });
  }
};

TEST_F(AssetViewerTest, WhatIsPublishedIsShownAndTurnedBetweenSkiesAndLights) {
  AssetViewerManager& viewer = Open();
  Look("viewer");
  const Vec3 eye = Eye();
  Drag({300, 300}, 200);
  EXPECT_GT(Length(Eye() - eye), 1);
  EXPECT_NEAR(Length(Eye()), Length(eye), 0.01f);

  Tap("Drawer/Movement");
  Tap("Drawer/Light");
  KeepPicture("viewer-lanterns");
  for (int i = 0; i < 3; ++i) Tap("Drawer/Sky");
  KeepPicture("viewer-studio");
  Tap("Drawer/Sky");
  EXPECT_TRUE(Says("No Skybox"));
  EXPECT_FALSE(Camera::Main()->Owner().Get<Atmosphere>()->sky);

  viewer.SetCurrentNamespace("nobody");
  Await("that nobody is there", [&] { return !viewer.ValidUrl(); });
  EXPECT_TRUE(viewer.AssetInstance()) << "the last one stays";
  viewer.SetCurrentNamespace("odrun");
  AwaitModel("odrun");
  KeepPicture("viewer-odrun");
  Back();
  Await("the hub", [] { return Hub() != nullptr; });
}

}  // namespace
