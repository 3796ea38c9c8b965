#include "engine/content/Resources.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "json/Parser.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

class SunShadowsTest : public PictureTest {
 protected:
  static float Brightness(float x) { return Color::Parse(At(x, 0))->g; }
};

TEST_F(SunShadowsTest, FallWhereTheRaysSayAndOnlyAtAGoodQuality) {
  const Template scene(Layout::Read(Json::Parser::Parse(R"({"children": [
    {"rotation": [0, 45, 0], "components": ["Light", {"class": "SunShadows", "reach": [40, 20, 40], "fineness": 4}]},
    {"scale": 80, "components": [{"class": "MeshRenderer", "mesh": "Meshes/Quad", "materials": ["Materials/Figure"]}]},
    {"name": "Plate", "position": [0, 0, -8], "scale": 6,
     "components": [{"class": "MeshRenderer", "mesh": "Meshes/Quad", "materials": ["Materials/Figure"]}]}]})"),
                                    "test"));
  const Ref<Object> shown = Object::Copy(scene.Root());
  const auto isShaded = [] {
    Frames(2);
    return Brightness(8) < Brightness(-8) - 0.1f;
  };
  const Quality before = Quality::Now();
  Quality::Set({.samples = 0});
  EXPECT_TRUE(isShaded());
  Quality::Set({.samples = 0, .shaderDetail = 200});
  EXPECT_FALSE(isShaded());
  Quality::Set({.samples = 0, .shaderDetail = 400});
  EXPECT_TRUE(isShaded());

  // The shadows of things that stand still are kept, but any change must show in the next frame.
  const auto isShadedAtOnce = [] {
    Frames(1);
    return Brightness(8) < Brightness(-8) - 0.1f;
  };
  const Ref<Object> plate = shown->FindChild("Plate");
  plate->SetPosition({0, 12, -8});
  EXPECT_FALSE(isShadedAtOnce());
  plate->SetPosition({0, 0, -8});
  for (int frame = 0; frame < 3; ++frame) EXPECT_TRUE(isShadedAtOnce());
  const Ref<MeshRenderer> renderer = plate->Get<MeshRenderer>();
  renderer->SetOwnMesh(Mesh::Load(renderer->SharedMesh()->Save()));
  const Ref<Mesh> mesh = renderer->UsedMesh();
  const std::vector<Vec3> corners = mesh->Positions();
  EXPECT_TRUE(isShaded());
  mesh->SetPositions(std::vector(corners.size(), Vec3(0)));
  EXPECT_FALSE(isShadedAtOnce());
  mesh->SetPositions(corners);
  EXPECT_TRUE(isShaded());
  shown->FindChild("Plate")->Get<Renderer>()->castsShadows = false;
  EXPECT_FALSE(isShaded());
  Quality::Set(before);
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
