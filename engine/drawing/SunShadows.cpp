#include "engine/drawing/SunShadows.h"

#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"

namespace {

const Json::Registered<SunShadows> registered;

constexpr int32_t leastShaderDetail = 400, detailForFineness = 600;  // as in Shaders/Include/Light
constexpr float beforeAllOtherCameras = -1000;

Ref<SunShadows> cast;

}  // namespace

void SunShadows::Describe(Type<SunShadows>& type) {
  type.Base<Component>();
  JSON_FIELDS(SunShadows, reach, fineness);
}

// Adds a camera that looks along the sun's rays and records how far each of them gets.
void SunShadows::OnCreated() {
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
  camera.still = _still = std::make_shared<StillShapes>();
  camera.SetReplacement(Shader::Find("Lit/Shadow"), "RenderType");
}

void SunShadows::OnLateFrame() {
  const int32_t detail = Quality::Now().shaderDetail;
  const Vec2 size = Vec2(reach) * 2.0f * fineness * (detail >= detailForFineness ? 1 : 0.5f);
  if (!_depths || _depths->Width() != RoundToInt(size.x))
    _depths = std::make_unique<RenderTexture>(RoundToInt(size.x), RoundToInt(size.y), PixelFormat::RFloat);
  _camera->target = _depths.get();
  _camera->SetEnabled(detail >= leastShaderDetail);
  cast = this;
  Shader::Globals().SetTexture("_SunDepths", _depths.get());
  Shader::Globals().SetMatrix("_WorldToSun", _camera->Projection() * _camera->WorldToCamera());
}

const StillShapes* SunShadows::Still() {
  return cast && cast->AreCast() && cast->_still->IsShown() ? cast->_still.get() : nullptr;
}

void SunShadows::OnSwitchedOff() {
  if (_camera) _camera->SetEnabled(false);
}
