#pragma once

#include "game/render/image/BaseImageEffect.h"

// Blurs the picture with a shader that has two passes: horizontal and vertical.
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

// Draws the picture through a shader with one pass, at a lower resolution if wanted.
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
