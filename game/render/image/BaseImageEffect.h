#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "game/assets/quality/QualitySettingsManager.h"

// Changes the picture that the camera beside it has just drawn. If it lacks a resource, it is skipped.
class BaseImageEffect : public Component, public ImageEffect {
 public:
  static void Describe(Type<BaseImageEffect>& type);

  bool IsSupported() const { return _isSupported; }
  // Called when a level of quality is applied to the scene.
  virtual void OnQualitySettingsChanged(Ref<IQualitySettings>) {}

  bool ChangesImage() const final { return _isSupported; }
  void OnImage(const Pictures& pictures) final { RenderImageEffect(pictures); }
  void OnSwitchedOn() override;

  // Creates the material once. If the device cannot build the shader, logs a warning and returns false.
  static bool CheckMaterialAndShader(std::optional<Material>& material, const Ref<Shader>& shader);

 protected:
  virtual bool CheckResources() = 0;  // called whenever the effect is switched on
  virtual void RenderImageEffect(const Pictures& pictures) = 0;

  static Ref<Texture> AsTexture(const RenderTexture& picture) { return const_cast<RenderTexture*>(&picture); }

 private:
  bool _isSupported = false;
};
