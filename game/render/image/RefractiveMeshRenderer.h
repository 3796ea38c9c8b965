#pragma once

#include "engine/drawing/Camera.h"
#include "game/render/DoubleBufferedRenderTexture.h"

// Before the camera beside it draws, this draws the normals of all surfaces on some layers. They are used to
// distort the picture.
class RefractiveMeshRenderer final : public Component, public CameraHooks {
 public:
  static void Describe(Type<RefractiveMeshRenderer>& type);

  LayerMask refractiveLayer;

  bool IsInitialized() const { return _renderTexture.has_value(); }
  RenderTexture& FinishedTexture() { return _renderTexture->BackBuffer(); }  // of the previous frame

  void OnBeforeCamera(Camera& camera) override;
  void OnDestroyed() override;

 private:
  std::optional<DoubleBufferedRenderTexture> _renderTexture;
  Ref<Camera> _refractiveCamera;
};
