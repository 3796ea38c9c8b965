#include "engine/content/Resources.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Font.h"
#include "game/render/ImmediateModeRendering.h"
#include "game/render/TextureBuilderEngine.h"
#include "game/ui/kit/widgets/CameraPane.h"

// Small scenes for effects of light and cameras that no screen shows. The components here do what tools would
// do in them.
namespace {

// For a part of a page: makes a scene, far from everything else, and shows it through its own camera.
class SceneSample final : public Component {
 public:
  static void Describe(Type<SceneSample>& type) {
    type.Base<Component>();
    type.Field("set", &SceneSample::set);
  }

  void OnFirstFrame() override {
    constexpr float apart = 100;
    static int32_t scenes = 0;
    _shown = Object::Copy(*set, Vec3(apart * static_cast<float>(10 + scenes++ % 50), 0, 0), Quat(1, 0, 0, 0));
    _shown->SetName(set->Name());
    Owner().Get<CameraPane>()->view = _shown->GetInTree<Camera>();
  }
  void OnDestroyed() override { Object::Destroy(_shown); }

 private:
  Ref<Object> set, _shown;
};

// Beside a camera: draws marks that show how tall a figure is.
class LineSample final : public Component {
 public:
  static void Describe(Type<LineSample>& type) { type.Base<Component>(); }

  void OnFrame() override {
    ImmediateModeRendering& draw = *Owner().Get<ImmediateModeRendering>();
    const Vec3 ground = Owner().Parent()->Position();
    const Color brass{0.88f, 0.69f, 0.37f, 1};
    draw.BeginImmediateDraw(ImmediateModeRenderingTopology::Line);
    for (int32_t half = 0; half <= 4; ++half) {
      const Vec3 mark = ground + Vec3(-1, static_cast<float>(half) * 0.5f, 0);
      draw.AddLine(mark, mark + Vec3(half % 2 == 0 ? 2 : 0.3f, 0, 0), brass);
    }
    draw.AddLine(ground + Vec3(-1, 0, 0), ground + Vec3(-1, 2, 0), brass);
    draw.EndImmediate();
    draw.BeginImmediateText(Resources::Load<Font>("Fonts/Text"));
    draw.AddText(ground + Vec3(-0.95f, 2.04f, 0), "2 m", 0.22f, brass);
    draw.EndImmediate();
  }
};

// On a flat object: shows a crest of up to three pictures, each in its color.
class CrestSample final : public Component {
 public:
  static void Describe(Type<CrestSample>& type) {
    type.Base<Component>();
    JSON_FIELDS(CrestSample, pictures, colors);
  }

  void OnFirstFrame() override {
    TextureBuilderEngine::CombinedTextureDescriptor crest;
    for (size_t i = 0; i < std::min(pictures.size(), crest.textures.size()); ++i) {
      crest.textures[i] = pictures[i];
      crest.colors[i] = colors.at(i);
    }
    _crest = TextureBuilderEngine(256, 256, true).BuildTexture(crest);
    Owner().Get<Renderer>()->OwnMaterial()->SetMainTexture(_crest.get());
  }

 private:
  std::vector<Ref<Texture>> pictures;
  std::vector<Color> colors;
  std::unique_ptr<Texture> _crest;
};

const Json::Registered<SceneSample> registeredScene;
const Json::Registered<LineSample> registeredLines;
const Json::Registered<CrestSample> registeredCrest;

}  // namespace
