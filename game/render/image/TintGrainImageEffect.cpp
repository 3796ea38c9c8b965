#include "game/render/image/TintGrainImageEffect.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/References.h"
#include "game/cellar/LoggingManager.h"

static const Json::Registered<TintGrainImageEffect> registered;

// The default noise is made here, because textures from files are filtered and do not repeat.
static std::unique_ptr<Texture> Grain() {
  Image noise(64, 64);
  std::ranges::generate(noise.bytes, [] { return static_cast<uint8_t>(Random::Range(0, 256)); });
  auto grain = std::make_unique<Texture>(std::move(noise));
  grain->SetFilter(TextureFilter::Point);
  grain->SetWrap(TextureWrap::Repeat);
  return grain;
}

void TintGrainImageEffect::Describe(Type<TintGrainImageEffect>& type) {
  type.Base<BaseImageEffect>();
  JSON_FIELDS(TintGrainImageEffect, timeScale, noiseTextureScale, intensityMultiplier, noiseStrength,
              vignetteRadius, vignetteStrength, toneMappingColor, contrast, noiseTexture, tintGrainShader);
}

bool TintGrainImageEffect::CheckResources() {
  if (!tintGrainShader) tintGrainShader = Shader::Find("Vantor/ImageEffects/TintGrain");
  if (!noiseTexture) noiseTexture = (_usualNoise = Grain()).get();
  if (noiseTexture->Filter() != TextureFilter::Point)
    LoggingManager::LogWarning("Noise Texture for TintGrain Image Effect does not use point filtering");
  if (!CheckMaterialAndShader(_tintGrainMaterial, tintGrainShader)) return false;

  Material& material = *_tintGrainMaterial;
  material.SetFloat("_intensityMultiplier", intensityMultiplier);
  material.SetFloat("_noiseStrength", noiseStrength);
  material.SetFloat("_VignetteRadius", vignetteRadius);
  material.SetFloat("_VignetteStrength", vignetteStrength);
  material.SetColor("_ToneColor", toneMappingColor);
  material.SetFloat("_Contrast", contrast);
  material.SetTexture("_NoiseTex", noiseTexture);
  const float tall = static_cast<float>(Graphics::Height()) / static_cast<float>(Graphics::Width());
  material.SetTextureScale("_NoiseTex", {noiseTextureScale, noiseTextureScale * tall});
  return true;
}

void TintGrainImageEffect::OnFrame() {
  const auto jump = [this] {
    return Clock::FrameTime() * 10 * timeScale * static_cast<float>(Random::Range(-100, 100)) / 100;
  };
  _grainNoiseUVOffset.x = jump();
  _grainNoiseUVOffset.y = jump();
}

void TintGrainImageEffect::RenderImageEffect(const Pictures& pictures) {
  _tintGrainMaterial->SetTextureOffset("_NoiseTex", _grainNoiseUVOffset);
  _tintGrainMaterial->SetTexture("_ColorBuffer", AsTexture(pictures.source));
  FullScreen::Draw(pictures.source, &pictures.target, *_tintGrainMaterial);
}
