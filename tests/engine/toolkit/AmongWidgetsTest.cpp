#include "engine/drawing/Renderer.h"
#include "engine/toolkit/TextureWidget.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

// Two faces. The far one is drawn last, so only the depth test keeps it behind the near one.
std::unique_ptr<Mesh> TwoFaces() {
  auto mesh = std::make_unique<Mesh>();
  mesh->SetPositions(
      {{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}, {-1, -1, 1}, {-1, 1, 1}, {1, 1, 1}, {1, -1, 1}});
  std::vector<Color32> colors(4, Color32(0, 255, 0, 255));
  colors.resize(8, Color32(0, 0, 255, 255));
  mesh->SetColors(std::move(colors));
  mesh->SetTriangles({0, 1, 2, 2, 3, 0, 4, 5, 6, 6, 7, 4});
  return mesh;
}

TEST_F(ToolkitTest, ABodyStandsBetweenWidgetsUnderAFlatScaleAndIsCutWithThem) {
  ASSERT_TRUE(Graphics::Open({.samples = 0}));
  Graphics::SetSize(1280, 720);
  const Ref<Object> view = Show(R"({"scale": [2, 2, 0], "components": [
      {"class": "Panel", "clip": "Soft", "size": [100, 60]}], "children": [
      {"name": "Back", "components": [{"class": "Sprite", "sprite": "white", "size": [200, 200], "color": "#FF0000"}],
       "children": [{"name": "Body", "rotation": [0, 5, 0], "scale": 40}]},
      {"name": "Front", "position": [0, -20, 0], "components": [
        {"class": "Sprite", "sprite": "white", "size": [200, 20], "color": "#FFFFFF"}]}]})");
  view->SetLocalScale({2, 2, 0});
  auto& body = view->FindChild("Back/Body")->Add<MeshRenderer>();
  body.SetOwnMesh(TwoFaces());
  std::vector<std::unique_ptr<Material>> materials;
  materials.push_back(std::make_unique<Material>(Shader::Find("Lit/Solid")));
  body.SetOwnMaterials(std::move(materials));
  Frames(3);

  const Image picture = Graphics::Read(0, 0, 0, 1280, 720);
  const auto at = [&](int32_t x, int32_t y) { return picture.At(640 + x, 360 + y).Text(); };
  EXPECT_EQ(at(90, 0), "#FF0000FF") << "the widget behind";
  const auto green = [&](int32_t x, int32_t y) { return picture.At(640 + x, 360 + y).g > 0.2f; };
  EXPECT_TRUE(green(0, 0)) << "the nearer face before it";
  EXPECT_EQ(at(0, -40), "#FFFFFFFF") << "the widget in front";
  EXPECT_TRUE(green(0, 55));
  EXPECT_FALSE(green(0, 65)) << "cut where the panel ends";
}

}  // namespace
