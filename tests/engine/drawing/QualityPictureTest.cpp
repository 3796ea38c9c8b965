#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

// A square of 16 pixels in the middle of the picture, which is drawn again when the level of quality changes.
class QualityPictureTest : public PictureTest {
 protected:
  const std::string white = "#FFFFFFFF", black = "#000000FF";

  QualityPictureTest() {
    square.SetPositions({{-8, -8, 0}, {-8, 8, 0}, {8, 8, 0}, {8, -8, 0}});
    square.SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    square.SetTriangles({0, 1, 2, 2, 3, 0});
  }
  ~QualityPictureTest() override { Quality::Set({.samples = 0}); }

  Material& MaterialOf(std::string_view text) {
    _shader.emplace("Test", text);
    return _material.emplace(&*_shader);
  }
  void Show(Material& material) {
    auto& renderer = Object::Create("Square")->Add<MeshRenderer>();
    renderer.SetSharedMesh(&square);
    renderer.SetSharedMaterials({&material});
  }
  static std::string With(int32_t Quality::*setting, int32_t value, float x = 0) {
    Quality quality{.samples = 0};
    quality.*setting = value;
    Quality::Set(quality);
    Frames(1);
    return At(x, 0);
  }

  Mesh square;

 private:
  std::optional<Shader> _shader;
  std::optional<Material> _material;
};

TEST_F(QualityPictureTest, ShadersLeaveOutWhatIsTooFine) {
  Show(MaterialOf(R"(#pragma detail FINE 300
#pragma fragment
#ifdef FINE
void main() { result = vec4(1); }
#else
void main() { result = vec4(1, 0, 0, 1); }
#endif)"));
  EXPECT_EQ(With(&Quality::shaderDetail, 300), white);
  EXPECT_EQ(With(&Quality::shaderDetail, 299), "#FF0000FF");
}

TEST_F(QualityPictureTest, ShadersLeaveOutWhatIsNotGiven) {
  Material& material = MaterialOf(R"(#pragma property _Glow 0
#pragma given GLOWS _Glow
#pragma fragment
#ifdef GLOWS
void main() { result = vec4(1); }
#else
void main() { result = vec4(1, 0, 0, 1); }
#endif)");
  Show(material);
  for (const float glow : {0.0f, 0.5f, 0.0f}) {
    material.SetFloat("_Glow", glow);
    Frames(1);
    EXPECT_EQ(At(0, 0), glow > 0 ? white : "#FF0000FF");
  }
}

TEST_F(QualityPictureTest, TheFilterSoftensTheStepsOfTheWorldAndOfFiguresAmongWidgets) {
  square.SetPositions({{-8, -8, 0}, {-6, 8, 0}, {10, 6, 0}, {8, -10, 0}});
  Show(MaterialOf("#pragma fragment\nvoid main() { result = vec4(1); }"));
  const auto grays = [](bool filtered) {
    Quality::Set({.samples = 0, .filtersEdges = filtered});
    Frames(1);
    const Image picture = Graphics::Read(0, 0, 0, Width, Height);
    return std::ranges::count_if(picture.bytes, [](uint8_t value) { return value > 0 && value < 255; }) / 3;
  };
  EXPECT_EQ(grays(true), 0) << "the camera of screens looks straight";

  const auto before = std::exchange(Renderer::placeAmongWidgets,
                                    [](const Object&, const Camera&) { return ScreenPlace{.queue = 3010}; });
  Object& figure = World::FindFirst<MeshRenderer>()->Owner();
  figure.SetLayer(Layers::UI);
  EXPECT_GT(grays(true), 10);
  figure.SetLayer(Layers::Default);
  Renderer::placeAmongWidgets = before;

  camera->orthographic = false;
  camera->fieldOfView = 110;
  EXPECT_EQ(grays(false), 0);
  EXPECT_GT(grays(true), 10);
  EXPECT_EQ(At(0, 0), white);
}

TEST_F(QualityPictureTest, WithoutACardOnlyTheWorldOfALargePictureIsStretched) {
  Quality::Set({.samples = 0});
  Graphics::SetSize(1920, 1080);
  if (Graphics::PartForWorld() == 1) GTEST_SKIP() << "a card draws here";
  Show(MaterialOf("#pragma fragment\nvoid main() { result = vec4(mod(floor(gl_FragCoord.x), 2.0)); }"));
  const auto grays = [] {
    Frames(1);
    const Image picture = Graphics::Read(0, 900, 500, 100, 50);
    return std::ranges::count_if(picture.bytes, [](uint8_t value) { return value > 0 && value < 255; });
  };
  EXPECT_EQ(grays(), 0) << "widgets stay sharp";
  camera->orthographic = false;
  EXPECT_GT(grays(), 1000);
}

TEST_F(QualityPictureTest, ALargeMeshLosesNoPieceThatIsSeen) {
  // A row of tiles from far left to far right, split into several pieces.
  std::vector<Vec3> corners;
  std::vector<uint32_t> triangles;
  for (uint32_t tile = 0; tile < 1000; ++tile) {
    const float x = (static_cast<float>(tile) - 500) / 4;
    corners.insert(corners.end(), {{x, -2, 0}, {x, 2, 0}, {x + 0.25f, 2, 0}, {x + 0.25f, -2, 0}});
    for (const uint32_t corner : {0, 1, 2, 2, 3, 0}) triangles.push_back(tile * 4 + corner);
  }
  square.SetPositions(corners);
  square.SetTriangles(triangles);
  Show(MaterialOf("#pragma fragment\nvoid main() { result = vec4(1); }"));
  for (const float x : {-90.0f, 0.0f, 90.0f}) {
    World::FindFirst<MeshRenderer>()->Owner().SetPosition({x, 0, 0});
    Frames(1);
    for (float at = -Width / 2; at < Width / 2; ++at) ASSERT_EQ(At(at, 0), white) << x << ", " << at;
  }
}

TEST_F(QualityPictureTest, OnlyTheNearestLampsShine) {
  Show(
      MaterialOf("#pragma fragment\nvoid main() { result = vec4((PointColor[0] + PointColor[1]).rgb, 1); }"));
  for (const auto& [x, color] : {std::pair(50.0f, Color{1, 0, 0, 1}), {1.0f, Color{0, 1, 0, 1}}}) {
    Light& lamp = Object::Create("Lamp")->Add<Light>();
    lamp.kind = LightKind::Point;
    lamp.color = color;
    lamp.Owner().SetPosition({x, 0, 0});
  }
  EXPECT_EQ(With(&Quality::pixelLights, 2), "#FFFF00FF");
  EXPECT_EQ(With(&Quality::pixelLights, 1), "#00FF00FF");
  EXPECT_EQ(With(&Quality::pixelLights, 0), black);
}

TEST_F(QualityPictureTest, TexturesLoseTheirFinestSteps) {
  Image stripes(2, 2, {0, 0, 0, 1});
  std::fill_n(stripes.bytes.begin(), 4, 255);
  std::fill_n(stripes.bytes.begin() + 8, 4, 255);
  Texture texture(stripes, true);
  texture.SetFilter(TextureFilter::Point);
  Material& material = MaterialOf(R"(#pragma property _MainTex white
#pragma fragment
uniform sampler2D _MainTex;
void main() { result = vec4(round(texture(_MainTex, Uv).r * 2.0) == 1.0 ? vec3(1, 0, 0) : vec3(1), 1); })");
  material.SetMainTexture(&texture);
  Show(material);
  EXPECT_EQ(With(&Quality::droppedMips, 0, -4), white);
  EXPECT_EQ(With(&Quality::droppedMips, 8, -4), "#FF0000FF") << "the stripes have run into gray";
  EXPECT_EQ(With(&Quality::droppedMips, 0, -4), white);
}

TEST_F(QualityPictureTest, WithOneBoneAVertexFollowsItsHeaviest) {
  square.boneNames = {"Stays", "Goes"};
  square.bindPoses = {Mat4(1), Mat4(1)};
  square.SetWeights(std::vector<BoneWeights>(4, {{0, 1, 0, 0}, {102, 153, 0, 0}}));
  const Ref<Object> figure = Object::Create("Figure");
  Object::Create("Stays")->SetParent(figure.Get());
  const Ref<Object> goes = Object::Create("Goes");
  goes->SetParent(figure.Get());
  goes->SetPosition({20, 0, 0});
  auto& renderer = figure->Add<SkinnedRenderer>();
  renderer.mesh = &square;
  renderer.SetSharedMaterials({&MaterialOf("#pragma fragment\nvoid main() { result = vec4(1); }")});
  EXPECT_EQ(With(&Quality::bonesPerVertex, 2, 5), white) << "from 4 to 20";
  EXPECT_EQ(At(27, 0), black);
  EXPECT_EQ(With(&Quality::bonesPerVertex, 1, 5), black) << "from 12 to 28";
  EXPECT_EQ(At(27, 0), white);
}

}  // namespace
