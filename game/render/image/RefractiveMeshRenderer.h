#pragma once

#include "engine/drawing/Camera.h"
#include "game/render/DoubleBufferedRenderTexture.h"

// Paints, before the camera beside it draws, which way the surfaces of some layers lean. The compositor bends
// the picture by it.
class RefractiveMeshRenderer final : public Component, public CameraHooks {
 public:
  static void Describe(Type<RefractiveMeshRenderer>& type);

  LayerMask refractiveLayer;

  bool IsInitialized() const { return _renderTexture.has_value(); }
  RenderTexture& FinishedTexture() { return _renderTexture->BackBuffer(); }  // of the frame before

  void OnBeforeCamera(Camera& camera) override;
  void OnDestroyed() override;

 private:
  std::optional<DoubleBufferedRenderTexture> _renderTexture;
  Ref<Camera> _refractiveCamera;
};
