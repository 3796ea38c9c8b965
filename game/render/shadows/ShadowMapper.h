#pragma once

#include "engine/drawing/Renderer.h"
#include "game/render/DoubleBufferedRenderTexture.h"
#include "game/render/image/BaseImageEffect.h"

class ShadowCaster;

// For use beside a camera: in every other frame, draws how far all visible ShadowCasters are from a light, so
// that ShadowReceivers are dark behind them. It is meant for a separate light on a few things. For sunlight,
// there is SunShadows.
class ShadowMapper final : public Component {
 public:
  static void Describe(Type<ShadowMapper>& type);

  int32_t shadowMapResolution = 512;
  Vec3 lightDirection = Vec3(-1);
  float orthoCamAdjustment = 0.01f;  // a margin around the casters

  void RegisterShadowCaster(ShadowCaster& caster);
  void RemoveShadowCaster(ShadowCaster& caster);
  void OnQualitySettingsChanged(Ref<IQualitySettings> qualitySettings);
  void Light(Material& shadow);  // passes the result on to a receiver's material

  void OnLateFrame() override;
  void OnSwitchedOff() override;

 private:
  void RepositionShadowCameraForCasters();

  std::vector<Ref<ShadowCaster>> _shadowCasters;
  std::optional<DoubleBufferedRenderTexture> _rt;
  std::optional<Material> _blurMaterial;
  Ref<Camera> _shadowCamera;
  bool _skipFrame = true;
};

// Casts a shadow for each camera that sees it and has a ShadowMapper.
class ShadowCaster final : public Component, public DrawWatcher {
 public:
  static void Describe(Type<ShadowCaster>& type) { type.Base<Component>(); }

  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }
  Bounds WorldSpaceBounds() const;

  void OnCreated() override;
  void OnWillBeDrawn() override;
  void OnDestroyed() override;

 private:
  std::vector<Ref<Renderer>> _renderers;
  std::vector<Ref<ShadowMapper>> _mappers;
};

// Is darkened where the light of a camera's ShadowMapper does not reach it.
class ShadowReceiver final : public Component, public DrawWatcher {
 public:
  static void Describe(Type<ShadowReceiver>& type);

  Ref<Material> shadowMaterial;  // if null, the default

  void OnWillBeDrawn() override;
  void OnSwitchedOff() override;

 private:
  std::vector<Ref<Renderer>> _renderers;  // on which the shadow is drawn
  std::unique_ptr<Material> _shadow;
};
