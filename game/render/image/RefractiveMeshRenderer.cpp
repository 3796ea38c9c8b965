#include "game/render/image/RefractiveMeshRenderer.h"

#include "engine/drawing/Shader.h"

static const Json::Registered<RefractiveMeshRenderer> registered;

void RefractiveMeshRenderer::Describe(Type<RefractiveMeshRenderer>& type) {
  type.Base<Component>();
  type.Field("refractiveLayer", &RefractiveMeshRenderer::refractiveLayer);
}

void RefractiveMeshRenderer::OnBeforeCamera(Camera& camera) {
  if (!_refractiveCamera) {
    _refractiveCamera = &Object::Create("RefractiveCamera")->Add<Camera>();
    _refractiveCamera->SetEnabled(false);
  }
  if (!_renderTexture || !_renderTexture->HasSize(camera.PixelWidth(), camera.PixelHeight()))
    _renderTexture.emplace(camera.PixelWidth(), camera.PixelHeight(), PixelFormat::Rgba8, true);

  Camera& eye = *_refractiveCamera;
  eye.CopySettings(camera);
  eye.area = {0, 0, 1, 1};
  eye.cullingMask = refractiveLayer;
  eye.clear = CameraClear::Color;
  eye.background = {0.5f, 0.5f, 1, 1};  // no distortion
  _renderTexture->Flip();
  eye.target = &_renderTexture->FrontBuffer();
  eye.RenderWith(Shader::Find("Vantor/Rendering/Refraction Write Normal"), "RenderType");
  eye.target = nullptr;
}

void RefractiveMeshRenderer::OnDestroyed() {
  if (_refractiveCamera) Object::Destroy(&_refractiveCamera->Owner());
}
