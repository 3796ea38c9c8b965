#include "engine/drawing/StillView.h"

#include "engine/base/HashOf.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/SunShadows.h"

namespace {

const PropertyName sunDepths("_SunDepths");

struct MarkOfValue {
  size_t operator()(const Ref<Texture>& texture) const {
    return HashOf(std::array<size_t, 2>{HashOf(texture.Get()), texture ? texture->Changes() : 0});
  }
  template <class T>
  size_t operator()(const T& plain) const {
    return HashOf(plain);
  }
};

size_t MarkOfAll(const Properties& values) {
  size_t marks = 0;
  for (const auto& [name, value] : values.All())
    marks += HashOf(std::array<size_t, 2>{static_cast<size_t>(name.Id()), std::visit(MarkOfValue(), value)});
  return marks;
}

}  // namespace

std::optional<size_t> StillView::MarkOf(const Sight& sight, const DrawCall& call) {
  const Ref<Shader> shader = call.material->UsedShader();
  if (!shader || !shader->IsSolid() || shader->ReadsTime() ||
      call.material->Queue() >= DrawList::FirstSorted || call.ignoresDepth || call.onScreen.window) {
    return std::nullopt;
  }
  const LightBlock& light = sight.light(call.layer);
  if (light.sunDirection.w > 0 && !SunShadows::Still()) return std::nullopt;
  return MarkOfAll(*call.material) + (call.block ? HashOf(MarkOfAll(*call.block)) : 0) + HashOf(light);
}

size_t StillView::MarkOfRest() {
  const StillShapes* shadows = SunShadows::Still();
  return HashOf(std::array{Quality::Now().shaderDetail, shadows ? shadows->Changes() : 0});
}

void StillView::Renew(const Sight& sight, DrawList& things) {
  Fit(_sunlit, sight);
  const StillShapes* shadows = SunShadows::Still();
  if (!shadows) return sight.draw(*_sunlit, things);
  Fit(_shaded, sight);
  const Ref<Texture> all = Shader::Globals().TextureOf(sunDepths);
  const auto drawWith = [&](const Texture& depths, const RenderTexture& into) {
    Shader::Globals().SetTexture(sunDepths, const_cast<Texture*>(&depths));
    sight.draw(into, things);
  };
  drawWith(shadows->Picture(), *_sunlit);
  drawWith(*Texture::Plain("black"), *_shaded);  // so everything is in the shade
  Shader::Globals().SetTexture(sunDepths, all);
}

void StillView::Show(const Sight& sight) {
  Material both(Shader::Find("Lit/Still View"));
  DeviceTexture depths(_sunlit->DepthsOnDevice(), sight.width, sight.height);
  both.SetTexture("_Depths", &depths);
  if (const StillShapes* shadows = SunShadows::Still()) {
    both.SetTexture("_Shaded", _shaded.get());
    both.SetTexture("_StillSunDepths", const_cast<RenderTexture*>(&shadows->Picture()));
    const Mat4& toSun = std::get<Mat4>(*Shader::Globals().Find("_WorldToSun"));
    const Mat4 offGround = glm::translate(Mat4(1), Vec3(0, 0.06f, 0));
    both.SetMatrix("_ScreenToSun", toSun * offGround * glm::inverse(sight.view));
  }
  Graphics::SetTarget(sight.target, 0, 0, sight.width, sight.height);
  FullScreen::DrawHere(*_sunlit, both);
}
