#pragma once

#include "engine/drawing/Renderer.h"
#include "game/render/shadows/FigureShadow.h"

// A soft shadow in the figure's own shape: the ShadowSlotManager takes its picture from the light in each
// frame, and that lies on the ground behind it. Once it has been set up it works switched off too.
class ShadowSlot final : public FigureShadow, public DrawWatcher {
 public:
  static void Describe(Type<ShadowSlot>& type);

  bool aquireOnEnable = false;
  bool aquireOnVisible = false;  // holds a slot only while the figure is on the screen
  // Where the light goes. Without one, that of the sun above the figure.
  std::optional<Vec3> shadowLightDirection;

  void SetupShadowSlot();
  void Aquire();
  void Release();

  // --- for the manager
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
