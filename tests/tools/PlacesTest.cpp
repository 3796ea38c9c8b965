#include <set>

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "game/combat/view/camera/TacticalCameraNode.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

struct PlacesTest : WorldTest {};

Json::Value Arenas() {
  return Json::Parser::ParseFile(Resources::Package() + "/Data/data/ProtoDB.json")["Arena"];
}

std::unique_ptr<Object> Read(const std::string& scene) {
  std::unique_ptr<Object> root = Layout::ReadScene(scene);
  if (!root) throw std::runtime_error("there is no scene " + scene);
  return root;
}

// Three corners for each triangle, in world coordinates.
std::vector<Vec3> CornersOf(const Object& scene) {
  std::vector<Vec3> corners;
  for (const Ref<MeshRenderer>& renderer : scene.GetAllInTree<MeshRenderer>(true)) {
    const Mesh& mesh = *renderer->SharedMesh();
    for (const uint32_t corner : mesh.Triangles())
      corners.push_back(renderer->Owner().ToWorld(mesh.Positions()[corner]));
  }
  return corners;
}

TEST_F(PlacesTest, AnArenaHasAnEmptyFloorAndFewerTrianglesThanTheHub) {
  const size_t ofHub = CornersOf(*Read("SkyholmV5_Scene")).size();
  for (const auto [id, arena] : Arenas().Members()) {
    SCOPED_TRACE(id);
    const std::vector<Vec3> corners = CornersOf(*Read(arena["SceneAsset"].Text()));
    EXPECT_LT(corners.size(), ofHub * 2 / 3) << "eight figures and their effects are still to come";
    float highest = -1;
    for (const Vec3& corner : corners) {
      if (std::hypot(corner.x, corner.z) < 7.2f) highest = std::max(highest, corner.y);
    }
    EXPECT_NEAR(highest, 0, 0.03f) << "rings and shadows lie just above the floor";
  }
}

TEST_F(PlacesTest, NothingStandsBetweenACameraAndTheFight) {
  constexpr float nearestFigure = 10, knee = 0.5f, wideScreen = 16 / 9.0f;
  for (const auto [id, arena] : Arenas().Members()) {
    const std::unique_ptr<Object> scene = Read(arena["SceneAsset"].Text());
    const std::vector<Vec3> corners = CornersOf(*scene);
    const std::vector<Ref<TacticalCameraNode>> cameras = scene->GetAllInTree<TacticalCameraNode>(true);
    EXPECT_FALSE(cameras.empty());
    for (const Ref<TacticalCameraNode>& camera : cameras) {
      const Mat4 toCamera = glm::inverse(camera->Owner().LocalToWorld());
      const float slope = std::tan(glm::radians(camera->fov / 2));
      const auto isInTheWay = [&](const Vec3& corner) {
        const Vec4 seen = toCamera * Vec4(corner, 1);
        return corner.y > knee && seen.z < nearestFigure && std::abs(seen.y) < seen.z * slope &&
               std::abs(seen.x) < seen.z * slope * wideScreen;
      };
      EXPECT_EQ(std::ranges::count_if(corners, isInTheWay), 0)
          << id << ": " << camera->Owner().Parent()->Name() << "/" << camera->Owner().Name();
    }
  }
}

TEST_F(PlacesTest, AnArenaHasMusicAndAPictureOfItsOwn) {
  std::set<std::string> pictures;
  for (const auto [id, arena] : Arenas().Members()) {
    SCOPED_TRACE(id);
    EXPECT_NE(arena["MusicTrackAsset"].Text(), "");
    EXPECT_GT(arena["MusicVolumePercent"].AsFloat(), 0);
    const std::string file =
        Resources::Package() + "/Resources/Views/" + arena["ScreenshotAsset"].Text() + ".png";
    const std::string picture = ReadFile(file).value_or("");
    EXPECT_GT(picture.size(), 50000u) << "it is plain, or the camera looks at nothing";
    EXPECT_TRUE(pictures.insert(picture).second);
  }
}

}  // namespace
