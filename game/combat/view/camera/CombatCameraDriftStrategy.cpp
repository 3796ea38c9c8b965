#include "game/combat/view/camera/CombatCameraDriftStrategy.h"

#include "engine/base/Clock.h"
#include "game/combat/view/camera/CombatCamera.h"

static const Json::Registered<CombatCameraDriftStrategy> registered;

void CombatCameraDriftStrategy::Describe(Type<CombatCameraDriftStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(CombatCameraDriftStrategy, driftSpeed, driftTime, driftDistance, driftPower);
  type.Operation("OnDrag", &CombatCameraDriftStrategy::OnDrag);
  type.Operation("OnDragEnd", &CombatCameraDriftStrategy::OnDragEnd);
}

void CombatCameraDriftStrategy::OnEnterMode(const std::any&) {
  _isFirstFrame = true;
  _isDragging = false;
}

void CombatCameraDriftStrategy::OnDrag(Vec2 delta) {
  PanCamera(Vec3(delta, 0) * driftPower);
  _isDragging = true;
}

void CombatCameraDriftStrategy::CameraUpdate() {
  const Vec3 eye = _camera->CurrentPose().position;
  if (std::exchange(_isFirstFrame, false)) {
    _startPosition = _currentPosition = _endPosition =
        eye + Owner().Forward() * driftDistance * driftDistance;
    _driftTimer = 0;
  }
  _driftTimer = _isDragging ? 0 : _driftTimer - Clock::FrameTime();
  if (_driftTimer < 0) {
    _driftTimer += driftTime;
    _endPosition = _startPosition;
  }
  _currentPosition =
      SmoothDamp(_currentPosition, _endPosition, _driftVelocity, driftSpeed, Clock::FrameTime());
  const CameraPose& pose = _camera->TargetPose();
  _camera->SetTargetPose({pose.position, Normalize(_currentPosition - eye), pose.up});
}
