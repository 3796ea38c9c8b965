#include "game/combat/view/camera/CombatCameraUserStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/References.h"
#include "game/combat/view/camera/CombatCamera.h"

namespace {

const Json::Registered<CombatCameraUserStrategy> registeredUser;
const Json::Registered<CombatCameraSkyholmUserControlStrategy> registeredSkyholm;

void PutAt(CombatCamera& camera, Vec3 position) {
  camera.SetTargetPose({position, camera.TargetPose().forward, camera.TargetPose().up});
}

}  // namespace

void SteeredCameraStrategy::Describe(Type<SteeredCameraStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(SteeredCameraStrategy, minZoomLevel, maxZoomLevel, idleTimeout, anchor);
}

void SteeredCameraStrategy::Steer(Vec3 positionDelta, float zoomDelta) {
  _positionDelta += positionDelta;
  _zoomDelta += zoomDelta;
  _lastInput = Clock::Time();
}

bool SteeredCameraStrategy::Idle() const {
  return !_lastInput || Clock::Time() - *_lastInput > idleTimeout;
}

float SteeredCameraStrategy::WithinZoom(float distance) const {
  return std::min(std::max(distance, static_cast<float>(minZoomLevel)), static_cast<float>(maxZoomLevel));
}

// --- around a point

void CombatCameraUserStrategy::OnEnterMode(const std::any&) {
  if (!anchor) anchor = Object::Find("CombatCentroid");
  _userZoom = Distance(Owner().Position(), anchor ? anchor->Position() : Vec3(0));
  _userPosition = Owner().Position() + Owner().Forward() * _userZoom;
}

void CombatCameraUserStrategy::CameraUpdate() {
  _userPosition += std::exchange(_positionDelta, Vec3(0));
  _userZoom = WithinZoom(_userZoom + std::exchange(_zoomDelta, 0));
  PutAt(*_camera, _userPosition - Owner().Forward() * _userZoom);
}

// --- in front of a plane

void CombatCameraSkyholmUserControlStrategy::Describe(Type<CombatCameraSkyholmUserControlStrategy>& type) {
  type.Base<SteeredCameraStrategy>();
  JSON_FIELDS(CombatCameraSkyholmUserControlStrategy, movementScale);
}

void CombatCameraSkyholmUserControlStrategy::OnEnterMode(const std::any&) {
  Steer(Vec3(0), 0);
  _lastUserPosition = Owner().Position();
  _zoomOutTransform = Object::Find("CameraZoomOutPosition");
  _zoomDistance = std::abs((anchor ? anchor->Position().z : 0) - _lastUserPosition.z);
}

// Panning moves the camera sideways and up. Its depth depends on the zoom.
void CombatCameraSkyholmUserControlStrategy::CameraUpdate() {
  constexpr float leastMove = 0.001f;
  const Vec3 delta = std::exchange(_positionDelta, Vec3(0));
  const bool pans = _zoomDelta == 0 && Dot(delta, delta) > leastMove;
  Vec3 position = ZoomedFrom(_camera->CurrentPose().position);
  if (pans) {
    const float away =
        InverseLerp(static_cast<float>(minZoomLevel), static_cast<float>(maxZoomLevel), _zoomDistance);
    position += delta * (1 - away) * movementScale;
  }
  position.z = -Owner().Forward().z * _zoomDistance;
  PutAt(*_camera, position);
  if (pans) _lastUserPosition = position;
}

Vec3 CombatCameraSkyholmUserControlStrategy::ZoomedFrom(Vec3 position) {
  const float delta = std::exchange(_zoomDelta, 0), before = _zoomDistance;
  if (delta == 0) return position;
  _zoomDistance = WithinZoom(before + delta);
  const float room = std::abs(static_cast<float>(delta > 0 ? maxZoomLevel : minZoomLevel) - before);
  const Vec3 goal = delta < 0           ? _lastUserPosition
                    : _zoomOutTransform ? _zoomOutTransform->Position()
                                        : position;
  return Lerp(position, goal, room > 0 ? std::abs(delta) / room : 1);
}

Vec3 CombatCameraSkyholmUserControlStrategy::GetWorkingPlanePosition(Vec2 screenPos) const {
  const Ray ray = Owner().Get<Camera>()->ScreenToRay(screenPos);
  const float slope = Dot(ray.direction, anchor->Up());
  if (Near(slope, 0)) return ray.origin;
  return ray.origin + ray.direction * (Dot(anchor->Position() - ray.origin, anchor->Up()) / slope);
}
