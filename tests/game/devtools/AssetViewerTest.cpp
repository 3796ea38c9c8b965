#include "engine/drawing/Light.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/devtools/viewer/AssetViewerController.h"
#include "game/devtools/viewer/AssetViewerManager.h"
#include "game/devtools/viewer/AssetViewerState.h"
#include "tests/engine/LocalServer.h"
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
  Tap("Drawer/Name");
  Input::Type("odrun");
  Pass(0.1f);
  Input::Press(Key::Enter);
  AwaitModel("odrun");
  KeepPicture("viewer-odrun");
  Back();
  Await("the hub", [] { return Hub() != nullptr; });
}

TEST_F(AssetViewerTest, ANewVersionTakesTheOldOnesPlaceAndPose) {
  std::atomic<int> version = 7;
  std::atomic<bool> isBroken = false;
  LocalServer artist([&](const LocalServer::Request& request) -> LocalServer::Reply {
    if (request.path.find("ViewerTarget.txt") != std::string::npos)
      return {.body = R"({"version": )" + std::to_string(version) + "}"};
    if (isBroken) return {.body = "no bundle"};
    const std::string chest = R"({"name": "chest)" + std::to_string(version) +
                              R"(", "components": [{"class": "MeshRenderer", "mesh": "Meshes/crate"}]})";
    return {.body = Bundle::Pack({{"Own/Chest.layout.json", chest}, {"Own/Parts/Lid.layout.json", "{}"}})};
  });
  AssetViewerManager& viewer = Open();
  App().GetGlobalConfig().assetViewerDownloadBaseURL = artist.Address() + "/AssetViewer/";
  viewer.SetCurrentNamespace("own");
  AwaitModel("chest7");
  const auto downloads = [&] {
    const std::vector<std::string> paths = artist.Paths();
    return std::ranges::count_if(paths, [](const auto& path) { return path.ends_with("/own/ViewerTarget"); });
  };
  Pass(8);
  EXPECT_EQ(downloads(), 1) << "the same version comes once";

  const Quat turned = FromEuler({0, 70, 0});
  viewer.AssetInstance()->SetRotation(turned);
  isBroken = true;
  version = 8;
  Await("a failed download", [&] { return downloads() >= 3; });
  EXPECT_TRUE(viewer.AssetInstance()->Name().starts_with("chest7"));
  isBroken = false;
  AwaitModel("chest8");
  EXPECT_NEAR(std::abs(glm::dot(viewer.AssetInstance()->Rotation(), turned)), 1, 0.001f);
}

}  // namespace
