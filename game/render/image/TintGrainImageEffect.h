#pragma once

#include "game/render/image/BaseImageEffect.h"

// An old film: one tone, grain that never rests, and dark corners.
class TintGrainImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<TintGrainImageEffect>& type);

  float timeScale = 100;        // how wildly the grain jumps
  float noiseTextureScale = 8;  // how often it repeats across the screen
  float intensityMultiplier = 3, noiseStrength = 1;
  float vignetteRadius = 128, vignetteStrength = 1;
  Color toneMappingColor;
  float contrast = 1;
  Ref<Texture> noiseTexture;    // unfiltered; without one, the usual
  Ref<Shader> tintGrainShader;  // without one, the usual

  void OnFrame() override;

 protected:
  bool CheckResources() override;
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  std::optional<Material> _tintGrainMaterial;
  std::unique_ptr<Texture> _usualNoise;
  Vec2 _grainNoiseUVOffset = Vec2(0);
};
