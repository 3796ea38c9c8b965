#include "game/combat/view/camera/CombatCameraZoomStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "game/combat/view/camera/CombatCameraNode.h"

static const Json::Registered<CombatCameraZoomStrategy> registered;

void CombatCameraZoomStrategy::Describe(Type<CombatCameraZoomStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(CombatCameraZoomStrategy, timeToZoomIn);
}

void CombatCameraZoomStrategy::Snap(const CombatCameraNode& node, const Action<>& done) {
  _move.reset();
  _camera->SetTargetPose(CameraPose::Of(node.Owner()));
  _camera->SetTargetFoV(node.FoVForWindow());
  TakePlanes(node);
  done();
}

void CombatCameraZoomStrategy::ZoomIn(const CombatCameraNode& node, Action<> done) {
  Begin(CameraPose::Of(node.Owner()), node.fov, timeToZoomIn, std::move(done));
  TakePlanes(node);
}

void CombatCameraZoomStrategy::ZoomIn(Vec3 position, Vec3 forward, float fov, Action<> done) {
  ZoomIn(position, forward, fov, timeToZoomIn, std::move(done));
}

void CombatCameraZoomStrategy::ZoomIn(Vec3 position, Vec3 forward, float fov, float time, Action<> done) {
  Begin({position, forward, Vec3(0, 1, 0)}, fov, time, std::move(done));
}

// Begins from what is written next, because a snap in the same frame has not reached the camera yet.
void CombatCameraZoomStrategy::Begin(const CameraPose& to, float fov, float time, Action<> done) {
  _move = {_camera->TargetPose(), to, _camera->TargetFoV(), fov, Clock::Time(), time, std::move(done)};
}

// These planes stay until the combat camera writes its own lens again.
void CombatCameraZoomStrategy::TakePlanes(const CombatCameraNode& node) {
  Camera& view = *_camera->CachedCamera();
  view.nearPlane = node.nearClipPlane;
  view.farPlane = node.farClipPlane;
}

void CombatCameraZoomStrategy::CameraUpdate() {
  constexpr float lensBegins = 0.6f;
  if (!_move) return;
  const float progress = Progress(_move->began, _move->duration);
  const float eased = SmoothStep(0.0f, 1.0f, progress);
  _camera->SetTargetPose(CameraPose::Between(_move->from, _move->to, eased));
  if (eased >= lensBegins)
    _camera->SetTargetFoV(Lerp(_move->fromFov, _move->toFov, (eased - lensBegins) / (1 - lensBegins)));
  if (progress >= 1) std::exchange(_move, std::nullopt)->done();
}
