#pragma once

#include "engine/drawing/Renderer.h"
#include "game/render/shadows/FigureShadow.h"

// A soft shadow in the shape of the figure. In each frame, the ShadowSlotManager draws the figure as seen
// from the light, and puts this picture on the ground behind it. After setup, it also works switched off.
class ShadowSlot final : public FigureShadow, public DrawWatcher {
 public:
  static void Describe(Type<ShadowSlot>& type);

  bool aquireOnEnable = false;
  bool aquireOnVisible = false;  // holds a slot only while the figure is on the screen
  // The direction of the light. If empty, it is that of the sun above the figure.
  std::optional<Vec3> shadowLightDirection;

  void SetupShadowSlot();
  void Aquire();
  void Release();

  // --- for the ShadowSlotManager
  int32_t Slot() const { return _slot; }
  bool IsVisible() const;
  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }
  float ShadowExtents() const { return _shadowExtents; }  // half the diagonal of the figure's bounds
  Vec3 LightDirection() const;
  void RenderShadowMesh(Texture& picture, Mesh& shadowMesh, Material& material);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnSeen() override;
  void OnUnseen() override;
  void OnLateFrame() override;
  void OnDestroyed() override { Release(); }

 private:
  int32_t _slot = -1;
  std::vector<Ref<Renderer>> _renderers;
  float _shadowExtents = 0;
  bool _isOnScreen = true;
};
