#include "engine/drawing/StillView.h"

#include "engine/content/Resources.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "json/Parser.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

// A wall of many triangles in the sun, a post in front of it that stands still, and a plate that moves.
class StillViewTest : public PictureTest {
 protected:
  StillViewTest() {
    Quality::Set({.samples = 0, .shaderDetail = 400});
    camera->orthographic = false;
    camera->Owner().SetPosition({0, 0, -50});
    const Template scene(Layout::Read(Json::Parser::Parse(R"({"children": [
      {"name": "Sun", "rotation": [40, 30, 0], "components": ["Light", {"class": "SunShadows", "reach": [60, 40, 60], "fineness": 8}]},
      {"name": "Wall", "scale": 80, "components": [{"class": "MeshRenderer", "mesh": "Meshes/Quad", "materials": ["Materials/Solid"]}]},
      {"name": "Post", "position": [-12, 0, -6], "scale": [3, 20, 1], "components": [{"class": "MeshRenderer", "mesh": "Meshes/Quad", "materials": ["Materials/Solid"]}]},
      {"name": "Plate", "scale": 8, "components": [{"class": "MeshRenderer", "mesh": "Meshes/Quad", "materials": ["Materials/Solid"]}]}]})"),
                                      "test"));
    world = Object::Copy(scene.Root());
    wall = world->FindChild("Wall")->Get<MeshRenderer>();
    wall->SetOwnMesh(Mesh::Load(wall->SharedMesh()->Save()));
    std::vector<uint32_t> triangles = {0, 1, 2, 2, 3, 0};
    triangles.resize(30000);  // all others are empty
    wall->UsedMesh()->SetTriangles(triangles);
    wall->OwnMaterial();  // so that a change affects only a value, not which material is used
  }
  ~StillViewTest() override { Quality::Set(before); }

  void MovePlate(int frames) {
    for (int frame = frames; frame-- > 0;) {
      world->FindChild("Plate")->SetPosition({static_cast<float>(frame), 4, -8});
      Frames(1);
    }
  }

  static Image Middle() {
    return Graphics::Read(0, (Graphics::Width() - Width) / 2, (Graphics::Height() - Height) / 2, Width,
                          Height);
  }
  // How many of the 2,048 pixels differ from a picture that was drawn without any kept parts.
  int64_t Mistakes() {
    const Image kept = Middle();
    const std::shared_ptr<StillPicture> still = std::exchange(camera->still, nullptr);
    EXPECT_TRUE(still && still->IsShown());
    Frames(1);
    camera->still = still;
    const Image drawn = Middle();
    int64_t mistakes = 0;
    for (size_t i = 0; i < drawn.bytes.size(); i += 4)
      mistakes += std::abs(kept.bytes[i] - drawn.bytes[i]) > 6;
    return mistakes;
  }

  const Quality before = Quality::Now();
  Ref<Object> world;
  Ref<MeshRenderer> wall;
};

TEST_F(StillViewTest, LooksAsIfAllWereDrawnAnew) {
  MovePlate(20);
  EXPECT_LT(Mistakes(), 15);
  const std::string sunny = At(0, 12), shaded = At(2, -3);
  EXPECT_LT(Color::Parse(shaded)->g, Color::Parse(sunny)->g - 0.1f)
      << "the plate casts no shadow on the wall";
  Graphics::SetSize(1920, 1080);  // stretched without a graphics card, and with more of the shadow's edge
  MovePlate(20);
  EXPECT_LT(Mistakes(), 150);
}

TEST_F(StillViewTest, ShowsEveryChangeAtOnce) {
  const Ref<Light> sun = world->FindChild("Sun")->Get<Light>();
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"color",
       [&] {
         wall->OwnMaterial()->SetMainColor({1, 0.3f, 0.3f, 1});
       }},
      {"place",
       [&] {
         wall->Owner().SetPosition({0, 0, 3});
       }},
      {"shadow",
       [&] {
         world->FindChild("Post")->SetPosition({-8, 0, -6});
       }},
      {"light",
       [&] {
         sun->color = {0.4f, 0.5f, 1, 1};
       }},
      {"size", [&] { camera->fieldOfView = 40; }},
  };
  MovePlate(20);
  for (const auto& [name, change] : changes) {
    const Image before = Graphics::Read(0, 0, 0, Width, Height);
    change();
    MovePlate(1);
    EXPECT_NE(Graphics::Read(0, 0, 0, Width, Height).bytes, before.bytes) << name;
    MovePlate(20);
    EXPECT_LT(Mistakes(), 15) << name;
  }
}

}  // namespace
