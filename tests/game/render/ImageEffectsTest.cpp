// Effects on the finished picture, and things drawn beside it, checked by their pixels.
#include "game/render/GlowTextEffect.h"
#include "game/render/ImmediateModeRendering.h"
#include "game/render/MathHelper.h"
#include "game/render/RenderUtils.h"
#include "game/render/TextureBuilderEngine.h"
#include "game/render/image/BloomImageEffect.h"
#include "game/render/image/RefractionMagicImageEffect.h"
#include "game/render/image/RefractiveMeshRenderer.h"
#include "game/render/image/ShaderImageEffects.h"
#include "game/render/image/TintGrainImageEffect.h"
#include "game/render/motion/SmallMotions.h"
#include "game/render/outlines/MeshOutline.h"
#include "game/render/outlines/OutlineSlot.h"
#include "game/render/outlines/OutlineSlotManager.h"
#include "game/render/shadows/ShadowMapper.h"
#include "tests/game/render/Fixtures.h"

namespace {

class ImageEffectsTest : public SceneTest {
 protected:
  ImageEffectsTest() { camera->background = {0.2f, 0.2f, 0.2f, 1}; }

  // A flat square on or above the ground. Light does not change its color.
  Ref<Object> Square(Vec3 place, float size, Color color) {
    static Shader plain("Plain",
                        "#pragma property _Color #FFFFFF\n#pragma cull None\n#pragma fragment\n"
                        "uniform vec4 _Color;\nvoid main() { result = _Color; }\n");
    const Ref<Object> square =
        ShowLayout(R"({"components": [{"class": "MeshRenderer", "mesh": "Meshes/Ground"}]})");
    materials.push_back(std::make_unique<Material>(&plain));
    materials.back()->SetMainColor(color);
    square->Get<MeshRenderer>()->SetSharedMaterials({materials.back().get()});
    square->SetPosition(place);
    square->SetLocalScale({size, 1, size});
    return square;
  }
  template <class T>
  T& Effect() {
    return camera->Owner().Add<T>();
  }

  std::vector<std::unique_ptr<Material>> materials;
  const Vec3 middle{0, 0, 0}, beside{1.25f, 0, 0}, farAway{2.6f, 0, 0};
};

struct Levels final : Tracked, IQualitySettings {
  explicit Levels(std::string_view name, int32_t value) : name(name), value(value) {}
  std::optional<int32_t> GetExtra(std::string_view otherOption) const override {
    return otherOption == name ? std::optional(value) : std::nullopt;
  }
  std::string_view name;
  int32_t value;
};

TEST_F(ImageEffectsTest, WhatIsBrightShinesBeyondItsEdgesWhereTheLevelOfQualityLetsIt) {
  Square(middle, 2, {1, 1, 1, 1});
  auto& bloom = Effect<BloomImageEffect>();
  bloom.bloomBlurIterations = 3;
  const auto glow = [&] {
    Frames(1);
    return BrightnessAt(beside) - 0.2f;
  };
  EXPECT_GT(glow(), 0.03f);
  EXPECT_NEAR(BrightnessAt(farAway), 0.2f, 0.01f);

  const struct {
    const char* extra;
    int32_t value;
    bool shines;
  } cases[] = {{"Shadows", 0, true},
               {"CameraBloom", 0, false},
               {"CameraBloom", 2, false},
               {"Shadows", 1, false},
               {"CameraBloom", 1, true}};
  for (const auto& [extra, value, shines] : cases) {
    SCOPED_TRACE(extra + std::to_string(value));
    const auto levels = std::make_unique<Levels>(extra, value);
    camera->Owner().Send("OnQualitySettingsChanged", Ref<IQualitySettings>(levels.get()));
    EXPECT_EQ(glow() > 0.03f, shines);
  }
}

TEST_F(ImageEffectsTest, EffectsFollowEachOtherAndOneWithoutItsShaderIsPassedOver) {
  Square(middle, 2, {1, 0, 0, 1});
  Effect<SimpleImageEffect>();  // it has no shader
  auto& blur = Effect<BlurImageEffect>();
  blur.blurShader = Shader::Find("Vantor/Rendering/Gaussian Blur Horizontal Vertical");
  blur.SetEnabled(false);
  blur.SetEnabled(true);
  auto& film = Effect<TintGrainImageEffect>();
  film.noiseStrength = 0;
  film.SetEnabled(false);
  film.SetEnabled(true);
  Frames(1);
  const Color gray = At(middle);
  EXPECT_NEAR(gray.r, gray.b, 0.02f) << "one tone";
  EXPECT_GT(gray.r, 0.1f);
  EXPECT_LT(At({0, 0, 3.5f}).r, gray.r);
}

TEST_F(ImageEffectsTest, ALineLiesAroundAnOutlinedThingAndNothingWithin) {
  Effect<OutlineSlotManager>();
  Effect<RefractionMagicImageEffect>();
  const Ref<Object> square = Square(middle, 2, {0, 0, 1, 1});
  const Ref<Object> hidden = Square({-2.5f, 0, 0}, 1, {0, 0, 1, 1});
  hidden->SetTag("DontOutline");
  square->Add<OutlineSlot>().outlineColor = {1, 0, 0, 1};
  hidden->Add<OutlineSlot>().outlineColor = {1, 0, 0, 1};
  Frames(3);
  const auto red = [] {
    return CountPixels([](Color color) { return color.r > 0.6f && color.g < 0.3f && color.b < 0.4f; });
  };
  const int32_t around = red();
  EXPECT_GT(around, 100);
  EXPECT_LT(around, 600);
  EXPECT_GT(At(middle).b, 0.9f);
  EXPECT_LT(At(middle).r, 0.1f);

  Object::Destroy(Ref<Component>(square->Get<OutlineSlot>()));
  Frames(2);
  EXPECT_EQ(red(), 0);
}

TEST_F(ImageEffectsTest, FogLiesOverWhatIsNotSeenAndGlassBendsWhatIsBehindIt) {
  auto& layers = Effect<RefractionMagicImageEffect>();
  const Ref<Object> seen = Square(middle, 1, {0, 0, 0, 1});
  seen->Get<MeshRenderer>()->SharedMaterials()[0]->SetInt("_Stencil", 1);
  Square({2, 0, 0}, 1, {0, 0, 0, 1});
  layers.enableFogOfWar = true;
  Frames(1);
  EXPECT_LT(BrightnessAt(middle), 0.05f);
  EXPECT_GT(BrightnessAt({2, 0, 0}), 0.15f);

  layers.enableFogOfWar = false;
  auto& glass = Effect<RefractiveMeshRenderer>();
  glass.refractiveLayer = Layers::Mask(Layers::Water);
  camera->cullingMask = ~Layers::Mask(Layers::Water);
  Frames(2);
  const int32_t before = CountPixels([](Color color) { return color.r < 0.1f; });
  const Ref<Object> pane =
      ShowLayout(R"({"layer": "Water", "position": [0.4, 1, -0.4], "rotation": [0, 40, 0], "scale": 2,
      "components": [{"class": "MeshRenderer", "mesh": "Meshes/crate", "materials": ["Materials/Beam"]}]})");
  Frames(3);
  EXPECT_NE(CountPixels([](Color color) { return color.r < 0.1f; }), before);
}

TEST_F(ImageEffectsTest, AShadowFallsFromWhatCastsOntoWhatReceives) {
  auto& light = Effect<ShadowMapper>();
  light.lightDirection = {0, -1, 0};
  Square(middle, 8, {1, 1, 1, 1})->Add<ShadowReceiver>();
  const Ref<Object> plate = Square({0, 1.5f, 1.5f}, 1, {1, 1, 1, 1});
  plate->Add<ShadowCaster>();
  Frames(6);
  const Vec3 under{0, 0, 1.5f};
  EXPECT_LT(BrightnessAt(under), 0.85f);
  EXPECT_GT(BrightnessAt({-1.5f, 0, 1.5f}), 0.95f);

  Object::Destroy(plate);
  Frames(4);
  EXPECT_GT(BrightnessAt(under), 0.95f);
}

TEST_F(ImageEffectsTest, ShapesAreMeasuredAndSeenInATexture) {
  const Ref<Object> plate = Object::Create("Plate");
  plate->SetPosition({0, 1, 0});
  auto mesh = std::make_unique<Mesh>();
  mesh->SetPositions({{0, 0, 0}, {0, 0, 3}, {4, 0, 0}});
  EXPECT_FALSE(MathHelper::PlaneFromMeshFilter(plate->Add<MeshRenderer>()));
  mesh->SetTriangles({0, 1, 2});
  plate->Get<MeshRenderer>()->SetOwnMesh(std::move(mesh));
  EXPECT_FLOAT_EQ(MathHelper::GameObjectRadius(*plate), 2.5f);
  const Ray floor = MathHelper::PlaneFromMeshFilter(*plate->Get<MeshRenderer>()).value();
  EXPECT_TRUE(MathHelper::IsSphereContained({7, 3, 0}, 2, {floor})) << "it touches the floor";
  EXPECT_FALSE(MathHelper::IsSphereContained({7, 3, 0}, 2.1f, {floor}));

  Square(middle, 40, {1, 1, 1, 1});
  std::unique_ptr<RenderTexture> seen;
  RenderUtils::RenderToTexture(*camera, 40, 30, seen);
  const RenderTexture* first = seen.get();
  EXPECT_GT(first->ReadImage().At(20, 15).r, 0.9f);
  RenderUtils::RenderToTexture(*camera, 40, 30, seen);
  EXPECT_EQ(seen.get(), first);
  RenderUtils::RenderToTexture(*camera, 20, 30, seen);
  EXPECT_EQ(seen->Width(), 20);
  camera->target = nullptr;
}

TEST_F(ImageEffectsTest, ToolsDrawLinesAndTextsOnce) {
  const auto draw = ImmediateModeRendering::GetImmediateRenderingForLayer(Layers::Default);
  ASSERT_TRUE(draw);
  draw->BeginImmediateDraw(ImmediateModeRenderingTopology::Line);
  draw->AddLine({-2, 0, 0}, {2, 0, 0}, {1, 0, 0, 1});
  draw->EndImmediate();
  draw->BeginImmediateOrthoDraw(ImmediateModeRenderingTopology::Triangle);
  const Color green{0, 1, 0, 1};
  draw->AddQuad({Vec3(0, 0, 0), Vec3(0, 0.25f, 0), Vec3(0.25f, 0.25f, 0), Vec3(0.25f, 0, 0)},
                {green, green, green, green});
  draw->EndImmediate();
  draw->BeginImmediateText(Resources::Load<Font>("Fonts/Text"));
  const Vec2 size = draw->GetTextSize("abc\nd", 1);
  EXPECT_GT(size.x, 1);
  EXPECT_EQ(size.y, 2);
  draw->AddText({-2, 0.2f, 1.5f}, "WM", 1, {0, 0, 1, 1});
  draw->EndImmediate();
  EXPECT_THROW(draw->AddLine({}, {}, {}), std::logic_error);

  Frames(1);
  const auto count = [](auto channel) {
    return CountPixels([&](Color color) { return color.*channel > 0.6f; });
  };
  EXPECT_GT(count(&Color::r), 50);
  EXPECT_NEAR(count(&Color::g), 40 * 30, 80);
  EXPECT_GT(count(&Color::b), 60);
  Frames(1);
  EXPECT_EQ(count(&Color::r) + count(&Color::g) + count(&Color::b), 0);
}

TEST_F(ImageEffectsTest, ATextGlowsOnAFlatThingThatTakesItsShape) {
  const Ref<Object> sign = ShowLayout(R"({"position": [0, 1, 0], "rotation": [45, 0, 0], "components": [
      {"class": "MeshRenderer", "mesh": "Meshes/Quad"},
      {"class": "GlowTextEffect", "text": "Ostrel", "textureSize": 256, "characterSize": 1.2, "glowColor": "#FF0000"}]})");
  Frames(3);
  const Vec3 shape = sign->LocalScale();
  EXPECT_GT(shape.x, shape.y * 1.8f);
  EXPECT_GT(CountPixels([](Color color) { return color.r > 0.9f && color.g > 0.9f; }), 40);
  EXPECT_GT(CountPixels([](Color color) { return color.r > color.g + 0.15f; }), 100);
  sign->Get<GlowTextEffect>()->SetText("O");
  Frames(2);
  EXPECT_LT(sign->LocalScale().x, shape.x / 2);
}

TEST_F(ImageEffectsTest, TexturesAreCombinedEachInItsColor) {
  const TextureBuilderEngine builder(8, 4, false);
  const auto build = [&](const TextureBuilderEngine::CombinedTextureDescriptor& of) {
    return builder.BuildTexture(of)->ReadImage().At(3, 2);
  };
  const Ref<Texture> white = Texture::Plain("white");
  EXPECT_EQ(build({{white, nullptr, nullptr}, {Color{1, 0, 0, 1}}}), (Color{1, 0, 0, 1}));
  const Color over = build({{white, white, nullptr}, {Color{1, 0, 0, 1}, Color{0, 0, 1, 0.5f}}});
  EXPECT_NEAR(over.r, 0.5f, 0.01f);
  EXPECT_NEAR(over.b, 0.5f, 0.01f);
}

TEST_F(ImageEffectsTest, EdgesBetweenTrianglesOfOneSurfaceAreNoOutline) {
  Mesh quad;
  quad.SetPositions({{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}});
  quad.SetNormals(std::vector<Vec3>(4, Vec3(0, 1, 0)));
  quad.SetTriangles({0, 1, 2, 2, 3, 0});
  const auto edges = MeshOutline::ComputeEdges(quad);
  EXPECT_EQ(edges.size(), 4);
  Mesh strips;
  MeshOutline::CreateTriangleMesh(edges, strips, 0.1f);
  EXPECT_EQ(strips.Positions().size(), 16);
  EXPECT_EQ(strips.Triangles().size(), 24);
}

TEST_F(ImageEffectsTest, ASheetsPicturesFollowEachOtherAndALookFades) {
  const Ref<Object> square = Square(middle, 1, {1, 1, 1, 1});
  auto& sheet = square->Add<TextureAnimator>();
  sheet.uvAnimationTileX = 4;
  sheet.uvAnimationTileY = 2;
  sheet.framesPerSecond = 1;
  Frames(1, 5.5f);  // the sixth picture: second row, second column
  EXPECT_EQ(square->Get<MeshRenderer>()->Block().Vector("_MainTex_ST"), Vec4(0.25f, 0.5f, 0.25f, 0));

  auto& fade = square->Add<SlowFade>();
  fade.Target = square->Get<MeshRenderer>();
  fade.To.a = 0;
  fade.Delay = 1;
  fade.Duration = 2;
  const auto alpha = [&] { return square->Get<MeshRenderer>()->OwnMaterial()->MainColor().a; };
  Frames(1, 1);
  EXPECT_EQ(alpha(), 1);
  Frames(1, 1);
  EXPECT_NEAR(alpha(), 0.5f, 0.01f);
  Frames(3, 1);
  EXPECT_EQ(alpha(), 0);
}

}  // namespace
