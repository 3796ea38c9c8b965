#pragma once

#include "game/render/image/BaseImageEffect.h"

// Blurs the picture, by a shader of two passes: across and down.
class BlurImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<BlurImageEffect>& type);

  Ref<Shader> blurShader;

 protected:
  bool CheckResources() override { return CheckMaterialAndShader(_blurMaterial, blurShader); }
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  std::optional<Material> _blurMaterial;
};

// Draws the picture through a shader of one pass, coarser if wanted.
class SimpleImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<SimpleImageEffect>& type);

  Ref<Shader> shader;
  int32_t downSample = 0;  // how often the picture is halved first

 protected:
  bool CheckResources() override { return CheckMaterialAndShader(_shaderMaterial, shader); }
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  std::optional<Material> _shaderMaterial;
};
