#pragma once

#include "game/render/image/BaseImageEffect.h"

// The look of an old film: one tone, moving grain, and dark corners.
class TintGrainImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<TintGrainImageEffect>& type);

  float timeScale = 100;        // how far the grain jumps between frames
  float noiseTextureScale = 8;  // how often it repeats across the screen
  float intensityMultiplier = 3, noiseStrength = 1;
  float vignetteRadius = 128, vignetteStrength = 1;
  Color toneMappingColor;
  float contrast = 1;
  Ref<Texture> noiseTexture;    // unfiltered; if null, the default
  Ref<Shader> tintGrainShader;  // if null, the default

  void OnFrame() override;

 protected:
  bool CheckResources() override;
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  std::optional<Material> _tintGrainMaterial;
  std::unique_ptr<Texture> _usualNoise;
  Vec2 _grainNoiseUVOffset = Vec2(0);
};
