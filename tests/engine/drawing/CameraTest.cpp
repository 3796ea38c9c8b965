#include "engine/content/Resources.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Renderer.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

constexpr const char* flat = R"(
#pragma property _Color #FFFFFF
#pragma tag RenderType Opaque
#pragma fragment
uniform vec4 _Color;
void main() { result = vec4(_Color.rgb, 1); }
)";

std::function<void()> late, willBeDrawn;
std::vector<std::string> told;

// Runs the functions that a test gives it as its hooks.
class Hooked : public Component, public DrawWatcher {
 public:
  static void Describe(Type<Hooked>& type) { type.Base<Component>(); }
  void OnLateFrame() override {
    if (late) late();
  }
  void OnWillBeDrawn() override {
    if (willBeDrawn) willBeDrawn();
  }
  void OnSeen() override { told.push_back("seen"); }
  void OnUnseen() override { told.push_back("unseen"); }
};

class Tinted : public Component, public ImageEffect {
 public:
  static void Describe(Type<Tinted>& type) { type.Base<Component>(); }
  bool ChangesImage() const override { return color.has_value(); }
  void OnImage(const Pictures& pictures) override { pictures.target.Clear(color, false); }
  std::optional<Color> color;
};

class CameraTest : public PictureTest {
 protected:
  CameraTest() : _shader("Flat", flat) {
    late = willBeDrawn = nullptr;
    told.clear();
    _square.SetPositions({{-4, -4, 0}, {-4, 4, 0}, {4, 4, 0}, {4, -4, 0}});
    _square.SetTriangles({0, 1, 2, 2, 3, 0});
  }

  Ref<MeshRenderer> Square(Vec3 position, Color color) {
    Material& material = *_materials.emplace_back(std::make_unique<Material>(&_shader));
    material.SetMainColor(color);
    const Ref<Object> object = Object::Create("Square");
    object->SetPosition(position);
    const Ref<MeshRenderer> renderer = &object->Add<MeshRenderer>();
    renderer->SetSharedMesh(&_square);
    renderer->SetSharedMaterials({&material});
    return renderer;
  }

  Shader _shader;
  Mesh _square;
  std::vector<std::unique_ptr<Material>> _materials;
};

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, black{0, 0, 0, 1};

TEST_F(CameraTest, TheNearerIsInFrontAndTrianglesHaveAFront) {
  Square({0, 0, 5}, red);
  const Ref<MeshRenderer> near = Square({4, 0, 0}, green);
  Frames(1);
  EXPECT_EQ(At(-2, 0), red.Text());
  EXPECT_EQ(At(2, 0), green.Text());

  near->Owner().SetRotation(FromEuler({0, 180, 0}));
  Frames(1);
  EXPECT_EQ(At(6, 0), black.Text()) << "its back is not drawn";
  near->Owner().SetLocalScale({-1, 1, 1});
  near->Owner().SetRotation(Quat(1, 0, 0, 0));
  Frames(1);
  EXPECT_EQ(At(6, 0), green.Text()) << "a mirrored place keeps the front in front";

  camera->farPlane = 2;
  Frames(1);
  EXPECT_EQ(At(2, 0), black.Text());
}

TEST_F(CameraTest, AHandRenderedCameraSeesThisFramesPlaces) {
  const Ref<MeshRenderer> square = Square({0, 0, 0}, red);
  RenderTexture texture(Width, Height);
  const Ref<Object> second = Object::Create("Second");
  const Ref<Camera> byHand = &second->Add<Camera>();
  byHand->CopySettings(*camera);
  byHand->target = &texture;
  byHand->SetEnabled(false);
  Object::Create("Hooked")->Add<Hooked>();
  late = [&] {
    square->Owner().SetPosition({20, 0, 0});
    byHand->Render();
  };
  Frames(1);
  const Image image = texture.ReadImage();
  EXPECT_EQ(image.At(Width / 2, Height / 2), black);
  EXPECT_EQ(image.At(Width / 2 + 20, Height / 2), red);
}

TEST_F(CameraTest, CamerasDrawInTheirOrderOnTheirPartAndLayers) {
  Square({0, 0, 0}, red)->Owner().SetLayer(Layers::UI);
  const Ref<Camera> over = &Object::Create("Over")->Add<Camera>();
  over->CopySettings(*camera);
  over->depth = 1;
  over->clear = CameraClear::Depth;
  over->cullingMask = Layers::Mask(Layers::UI);
  camera->cullingMask = ~Layers::Mask(Layers::UI);
  camera->background = blue;
  Frames(1);
  EXPECT_EQ(At(0, 0), red.Text());
  EXPECT_EQ(At(10, 0), blue.Text());

  over->clear = CameraClear::Color;
  over->background = green;
  over->area = {0.5f, 0, 0.5f, 1};
  Frames(1);
  EXPECT_EQ(At(-10, 0), blue.Text());
  EXPECT_EQ(At(4, 0), green.Text());
  EXPECT_EQ(At(16, 0), red.Text());
}

TEST_F(CameraTest, WithoutPerspectiveAThingLooksTheSameEverywhere) {
  Shader leaning("Leaning", "#pragma fragment\nvoid main() { result = vec4(vec3(Leaning.z), 1); }");
  _square.SetNormals({4, Vec3(0, 0, -1)});
  for (const float x : {-11.0f, 0.0f}) Square({x, 0, 0}, red)->UsedMaterials().at(0)->SetShader(&leaning);
  Frames(1);
  EXPECT_EQ(At(0, 0), (Color{1, 1, 1, 1}).Text());
  EXPECT_EQ(At(-11, 0), At(0, 0));
}

TEST_F(CameraTest, ScreenAndWorldLeadToEachOther) {
  camera->Owner().SetPosition({3, 2, -7});
  camera->Owner().SetRotation(FromEuler({10, 30, 5}));
  const Vec3 world(4, 1, 3);
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    for (const bool shifted : {false, true}) {
      Mat4 projection = camera->Projection();
      if (shifted) projection[2][0] = 0.4f;
      camera->SetProjection(projection);
      const Vec3 screen = camera->WorldToScreen(world);
      EXPECT_LT(glm::distance(camera->ScreenToWorld(screen), world), 0.001f);
      const Ray ray = camera->ScreenToRay(Vec2(screen));
      EXPECT_LT(glm::length(glm::cross(world - ray.origin, ray.direction)), 0.001f);
      camera->ResetProjection();
    }
  }
}

TEST_F(CameraTest, WatchersChangeWhatIsAboutToBeDrawn) {
  const Ref<MeshRenderer> square = Square({0, 0, 0}, red);
  square->Owner().Add<Hooked>();
  willBeDrawn = [&] {
    EXPECT_EQ(Camera::Current(), camera.Get());
    square->OwnMaterial()->SetMainColor(green);
  };
  Frames(1);
  EXPECT_EQ(At(0, 0), green.Text());
  EXPECT_EQ(square->SharedMaterials()[0]->MainColor(), red) << "the shared one stays as it is";
  Properties block;
  block.SetColor("_Color", blue);
  square->SetBlock(block);
  block.SetColor("_Color", red);
  Frames(1);
  EXPECT_EQ(At(0, 0), blue.Text());
  EXPECT_EQ(told, std::vector<std::string>({"seen"}));
  square->Owner().SetPosition({500, 0, 0});
  Frames(2);
  EXPECT_EQ(told, std::vector<std::string>({"seen", "unseen"}));
}

TEST_F(CameraTest, AWatcherMayChangeWhatIsAlreadyOnItsWayToThePicture) {
  const Ref<MeshRenderer> first = Square({-8, 0, 0}, red), second = Square({8, 0, 0}, blue);
  first->OwnMaterial();
  second->Owner().Add<Hooked>();
  willBeDrawn = [&] { first->SetSharedMaterials(second->SharedMaterials()); };
  Frames(1);
  EXPECT_EQ(At(-8, 0), red.Text());
  Frames(1);
  EXPECT_EQ(At(-8, 0), blue.Text());
}

TEST_F(CameraTest, AnEffectThatWritesNothingKeepsThePicture) {
  Square({0, 0, 0}, red);
  camera->Owner().Add<Tinted>();
  Frames(1);
  EXPECT_EQ(At(0, 0), red.Text());
  camera->Owner().Add<Tinted>().color = blue;
  Frames(1);
  EXPECT_EQ(At(0, 0), blue.Text());
}

TEST_F(CameraTest, DrawnOnceMeansOnce) {
  Material material(&_shader);
  Properties block;
  block.SetColor("_Color", green);
  DrawOnce::Mesh(&_square, Mat4(1), &material, 0, nullptr, 0, &block);
  block.SetColor("_Color", red);
  Frames(1);
  EXPECT_EQ(At(0, 0), green.Text());
  Frames(1);
  EXPECT_EQ(At(0, 0), black.Text());
}

TEST_F(CameraTest, AReplacementStandsForShadersWithTheSameTag) {
  Square({-8, 0, 0}, red);
  Shader other("Other", "#pragma tag RenderType Clear\n#pragma fragment\nvoid main() { result = vec4(1); }");
  Shader depth("Replaced",
               "#pragma tag RenderType Opaque\n#pragma fragment\nvoid main() { result = vec4(0, 0, 1, 1); }");
  Material clear(&other);
  Square({8, 0, 0}, red)->SetSharedMaterials({&clear});
  camera->SetReplacement(&depth, "RenderType");
  Frames(1);
  EXPECT_EQ(At(-8, 0), blue.Text());
  EXPECT_EQ(At(8, 0), black.Text());
  camera->SetReplacement(&depth);
  Frames(1);
  EXPECT_EQ(At(8, 0), blue.Text());
}

TEST_F(CameraTest, AShaderThatDoesNotBuildSaysWhere) {
  EXPECT_THROW(Shader("Bad", "#pragma blend SrcAlpha Wrong\n"), std::runtime_error);
  Shader bad("Bad", "#pragma fragment\nvoid main() {\n  result = nonsense;\n}\n");
  EXPECT_FALSE(bad.Supported());
  ASSERT_EQ(problems.size(), 1u);
  EXPECT_NE(problems[0].find(":3("), std::string::npos) << problems[0];
}

TEST_F(CameraTest, EveryShaderOfTheGameBuildsWithAndWithoutBones) {
  int32_t count = 0;
  for (const std::string& file : Folder(Resources::Package() + "/Resources/Shaders").Names()) {
    if (file.starts_with("Include/")) continue;
    const Ref<Shader> shader = Shader::Find(file.substr(0, file.rfind('.')));
    ASSERT_TRUE(shader) << file;
    for (int32_t pass = 0; pass < shader->PassCount(); ++pass) {
      for (const Shader::Variant variant :
           {Shader::Variant::One, Shader::Variant::Bones, Shader::Variant::Many}) {
        EXPECT_TRUE(shader->Build(pass, variant)) << file;
      }
      const Quality before = Quality::Now();
      for (const int32_t detail : {200, 400, 600}) {
        Quality::Set({.samples = 0, .shaderDetail = detail, .pixelLights = detail / 400});
        EXPECT_TRUE(shader->Build(pass, Shader::Variant::One, ~0u)) << file << " with all that may be given";
      }
      Quality::Set(before);
    }
    ++count;
  }
  EXPECT_GT(count, 20);
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
