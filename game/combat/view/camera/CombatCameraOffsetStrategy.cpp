#include "game/combat/view/camera/CombatCameraOffsetStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "game/combat/view/camera/CombatCamera.h"

static const Json::Registered<CombatCameraOffsetStrategy> registered;

void CombatCameraOffsetStrategy::Describe(Type<CombatCameraOffsetStrategy>& type) {
  type.Base<CombatCameraStrategy>();
}

void CombatCameraOffsetStrategy::OnExitMode() {
  if (const Ref<Camera> view = _camera->CachedCamera()) view->ResetProjection();
}

Vec2 CombatCameraOffsetStrategy::GetCameraOffset() const {
  return Vec2(_camera->CachedCamera()->Projection()[2]);
}

void CombatCameraOffsetStrategy::SetCameraOffset(Vec2 offset) {
  Camera& view = *_camera->CachedCamera();
  view.ResetProjection();
  Mat4 projection = view.Projection();
  projection[2].x = offset.x;
  projection[2].y = offset.y;
  view.SetProjection(projection);
}

void CombatCameraOffsetStrategy::OffsetCamera(Vec2 offset, float duration, Action<> done) {
  _move = {GetCameraOffset(), offset, Clock::Time(), duration, std::move(done)};
}

void CombatCameraOffsetStrategy::SnapOffsetCamera(Vec2 offset, const Action<>& done) {
  _move.reset();
  SetCameraOffset(offset);
  done();
}

void CombatCameraOffsetStrategy::CameraUpdate() {
  if (!_move) return SetCameraOffset(GetCameraOffset());  // the lens, or the window, may have changed
  const float progress = Progress(_move->began, _move->duration);
  SetCameraOffset(LerpUnclamped(_move->from, _move->to, progress));
  if (progress >= 1) std::exchange(_move, std::nullopt)->done();
}
