#include "engine/drawing/SunShadows.h"

#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"

namespace {

const Json::Registered<SunShadows> registered;

constexpr int32_t leastShaderDetail = 400;
constexpr float beforeAllOtherCameras = -1000;

}  // namespace

void SunShadows::Describe(Type<SunShadows>& type) {
  type.Base<Component>();
  JSON_FIELDS(SunShadows, reach, fineness);
}

// A camera that looks along the rays notes how far each of them gets.
void SunShadows::OnCreated() {
  const Vec2 size = Vec2(reach) * 2.0f * fineness;
  _depths = std::make_unique<RenderTexture>(RoundToInt(size.x), RoundToInt(size.y), PixelFormat::RFloat);

  Camera& camera = Object::Create("Shadows", &Owner())->Add<Camera>();
  _camera = &camera;
  camera.SetEnabled(false);
  camera.Owner().SetLocalPosition({0, 0, -reach.z});
  camera.orthographic = true;
  camera.orthographicSize = reach.y;
  camera.nearPlane = 0;
  camera.farPlane = 2 * reach.z;
  camera.depth = beforeAllOtherCameras;
  camera.cullingMask = Owner().Get<Light>()->layers;
  camera.seesShadowCastersOnly = true;
  camera.clear = CameraClear::Color;
  camera.background = Color();
  camera.target = _depths.get();
  camera.SetReplacement(Shader::Find("Lit/Shadow"), "RenderType");
}

void SunShadows::OnLateFrame() {
  _camera->SetEnabled(Quality::Now().shaderDetail >= leastShaderDetail);
  Shader::Globals().SetTexture("_SunDepths", _depths.get());
  Shader::Globals().SetMatrix("_WorldToSun", _camera->Projection() * _camera->WorldToCamera());
}

void SunShadows::OnSwitchedOff() {
  if (_camera) _camera->SetEnabled(false);
}
