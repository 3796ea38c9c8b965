#include "game/render/image/BloomImageEffect.h"

#include "engine/objects/References.h"

namespace {

const Json::Registered<BloomImageEffect> registered;

Vec4 Strengthened(Color color, float strength) {
  return Vec4(color.r, color.g, color.b, color.a) * strength;
}

}  // namespace

void BloomImageEffect::Describe(Type<BloomImageEffect>& type) {
  type.Base<BaseImageEffect>();
  JSON_FIELDS(BloomImageEffect, bloomShader, bloomThreashold, bloomThreasholdColor, bloomIntensity,
              bloomIntensityColor, bloomBlurIterations, blendMode, brightPass, blurSize);
}

void BloomImageEffect::OnQualitySettingsChanged(Ref<IQualitySettings> qualitySettings) {
  if (const auto bloom = qualitySettings->GetExtra(QualitySetting::PROP_EXTRA_CAMERA_BLOOM))
    SetEnabled(*bloom == 1);
}

bool BloomImageEffect::CheckResources() {
  if (!bloomShader) bloomShader = Shader::Find("Vantor/Image Effects/Bloom");
  if (!CheckMaterialAndShader(_bloomMaterial, bloomShader)) return false;
  _bloomMaterial->SetVector("_Threashold", Strengthened(bloomThreasholdColor, bloomThreashold));
  _bloomMaterial->SetVector("_Intensity", Strengthened(bloomIntensityColor, bloomIntensity));
  _bloomMaterial->SetFloat("_BlurSize", blurSize);
  bloomBlurIterations = std::clamp(bloomBlurIterations, 1, 10);
  return _bloomMaterial->PassCount() > static_cast<int32_t>(BlurDirection::Vertical);
}

void BloomImageEffect::RenderImageEffect(const Pictures& pictures) {
  const int32_t width = pictures.source.Width() >> 2, height = pictures.source.Height() >> 2;
  const RenderTexture::Borrowed bright = RenderTexture::Borrow(width, height);
  const RenderTexture::Borrowed across = RenderTexture::Borrow(width, height);
  const auto draw = [&](const Texture& from, const RenderTexture& to, auto pass) {
    FullScreen::Draw(from, &to, *_bloomMaterial, static_cast<int32_t>(pass));
  };
  draw(pictures.source, *bright, brightPass);
  for (int32_t i = 0; i < bloomBlurIterations; ++i) {
    draw(*bright, *across, BlurDirection::Horizontal);
    draw(*across, *bright, BlurDirection::Vertical);
  }
  _bloomMaterial->SetTexture("_ColorBuffer", AsTexture(pictures.source));
  draw(*bright, pictures.target, blendMode);
}
