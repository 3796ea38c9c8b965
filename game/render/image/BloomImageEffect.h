#pragma once

#include "game/render/image/BaseImageEffect.h"

// Makes bright areas glow beyond their edges. The level of quality may switch it on and off.
class BloomImageEffect final : public BaseImageEffect {
 public:
  // The values are the shader's passes.
  JSON_MEMBER_ENUM(BlurBlendMode, Add, Screen);
  JSON_MEMBER_ENUM(BlurBrightPass, Normal = 2, Luminance, Dot);
  JSON_MEMBER_ENUM(BlurDirection, Horizontal = 5, Vertical);

  static void Describe(Type<BloomImageEffect>& type);

  Ref<Shader> bloomShader;  // if null, the default
  float bloomThreashold = 0.5f;
  Color bloomThreasholdColor;
  float bloomIntensity = 1;
  Color bloomIntensityColor;
  int32_t bloomBlurIterations = 1;  // 1 to 10
  BlurBlendMode blendMode = BlurBlendMode::Add;
  BlurBrightPass brightPass = BlurBrightPass::Normal;
  float blurSize = 1;

  void OnQualitySettingsChanged(Ref<IQualitySettings> qualitySettings) override;

 protected:
  bool CheckResources() override;
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  std::optional<Material> _bloomMaterial;
};
