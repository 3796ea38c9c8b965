#include "game/combat/view/camera/CombatCameraSecurityCamStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Graphics.h"
#include "game/combat/view/camera/CombatCamera.h"

static const Json::Registered<CombatCameraSecurityCamStrategy> registered;

void CombatCameraSecurityCamStrategy::Describe(Type<CombatCameraSecurityCamStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(CombatCameraSecurityCamStrategy, MaxLook, TrackSpeed, RestoreDelay);
  type.Operation("OnDrag", &CombatCameraSecurityCamStrategy::OnDrag);
  type.Operation("OnDragEnd", &CombatCameraSecurityCamStrategy::OnDragEnd);
}

void CombatCameraSecurityCamStrategy::OnExitMode() {
  _wantedDest = _restoreFrom = _originalForward;
  _panDist = Vec2(0);
  _lastDragged.reset();
  _isActive = _isPanning = false;
}

void CombatCameraSecurityCamStrategy::OnDrag(Vec2 delta) {
  if (!_isActive) return;
  _isPanning = true;
  const Vec2 halfScreen = Vec2(Graphics::Width(), Graphics::Height()) * 0.5f;
  _panDist = Min(Max(_panDist + delta / halfScreen, Vec2(-1)), Vec2(1));
}

void CombatCameraSecurityCamStrategy::CameraUpdate() {
  const Vec3 forward = _camera->CurrentPose().forward;
  if (std::exchange(_isPanning, false)) {
    _wantedDest = _originalForward + MaxLook * Vec3(_panDist.x, -_panDist.y, 0);
    _lastDragged = Clock::Time();
    _restoreFrom = forward;
  } else if (_lastDragged && Clock::Time() > *_lastDragged + RestoreDelay) {
    TurnBack();
  }
  const float t = Clamp01(Clock::FrameTime() * TrackSpeed);
  _camera->SetTargetPose(
      {_camera->TargetPose().position, Lerp(forward, _wantedDest, t * (2 - t)), {0, 1, 0}});
}

// Once it is back, the next drag begins in the middle.
void CombatCameraSecurityCamStrategy::TurnBack() {
  const float progress = Progress(*_lastDragged + RestoreDelay, 1);
  _wantedDest = Lerp(_restoreFrom, _originalForward, progress);
  OnDistUpdate((1 - progress) * _panDist.x, (1 - progress) * _panDist.y);
  if (progress < 1) return;
  _panDist = Vec2(0);
  _lastDragged.reset();
}
