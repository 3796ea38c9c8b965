// How touches move the map, and how it glides on by itself.

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/UIRoot.h"
#include "engine/toolkit/Widget.h"
#include "game/campaign/MapFrameUIController.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

constexpr float nodeRayLength = 100;
constexpr float tapArea = 5;
constexpr int32_t tapsInASeries = 5;
constexpr float margin = 25;  // how far beyond its nodes the map can be pulled
constexpr float pull = 2;
constexpr float flickSeconds = 0.1f;  // after a longer rest, a finger does not throw the map

bool IsAtRest(Vec3 step) {
  return Dot(step, step) <= 0.0001f;
}

}  // namespace

// Ends a drag, too. Otherwise the map would be held forever, because the end of the drag is ignored.
void MapManager::SetInputEnabled(bool inputEnabled) {
  _enableInput = inputEnabled;
  if (!inputEnabled) _isDragging = false;
}

std::optional<Vec3> MapManager::RayCastOnMap(Vec2 pixel) const {
  const Ray ray = MapCamera->ScreenToRay(pixel);
  const Vec3 up = Ground()->Up();
  const float far = Dot(Ground()->Position() - ray.origin, up) / Dot(ray.direction, up);
  if (!std::isfinite(far) || far < 0) return std::nullopt;
  return ray.origin + ray.direction * far;
}

// --- taps

void MapManager::Tap(Vec2 pixel) {
  if (!_enableInput || !_isMapLoaded) return;
  const RayHit hit = CastRay(MapCamera->ScreenToRay(pixel), nodeRayLength, Layers::Mask(Owner().Layer()));
  if (hit.collider) return SelectNode(hit.collider->Owner().Get<MapNodeItem>());
  AnswerFalseTap(RayCastOnMap(pixel).value_or(Vec3(0)));
}

void MapManager::AnswerFalseTap(Vec3 point) {
  if (_numTapsInArea == 0) _lastTap = point;
  _numTapsInArea = Distance(point, _lastTap) < tapArea ? _numTapsInArea + 1 : 0;
  if (_numTapsInArea == tapsInASeries) {
    _numTapsInArea = 0;
    PlayEffect(mapScreenGlitchVFX, Ground());
    UISoundManager::Play("FalseTap5Times");
  }
  if (const Ref<VFXBase> ripple = PlayEffect(mapTapVFX, _nodeRoot)) ripple->Owner().SetPosition(point);
  UISoundManager::Play("FalseTap");
}

// --- drags

// The first event of a drag only stores the position of the finger.
Vec3 MapManager::StepTo(Vec2 pixel, bool isDragging) {
  const bool wasDragging = std::exchange(_isDragging, isDragging);
  const std::optional<Vec3> point = RayCastOnMap(pixel);
  if (!point) return Vec3(0);
  const Vec3 before = std::exchange(_prevDragPos, *point);
  return wasDragging ? (before - *point) * scrollFactors : Vec3(0);
}

void MapManager::Drag(Vec2 pixel) {
  if (!_enableInput || !_isMapLoaded) return;
  _lastDragStep = StepTo(pixel, true);
  _lastDragTime = Clock::Time();
  ScrollMap(_lastDragStep);
}

// A mouse button is released where its last move ended. This step is 0 then, so the one before it counts.
void MapManager::EndDrag(Vec2 pixel) {
  if (!_enableInput || !_isMapLoaded) return;
  const Vec3 step = StepTo(pixel, false);
  const bool wasMoving = Clock::Time() - _lastDragTime <= flickSeconds;
  ScrollMap((IsAtRest(step) && wasMoving ? _lastDragStep : step) / Touch::Now().lasted);
}

void MapManager::ScrollMap(Vec3 dir) {
  if (!_isMapLoaded) return;
  _scrollDir = dir;
  _scrollToPos = _nodeRoot->LocalPosition() + (_isDragging ? Vec3(0) : dir * scrollDamping);
}

// A jump happens at once, so that a new map is never drawn at another place first.
void MapManager::CenterMapOnPoint(Vec3 position, bool forceCameraSnap) {
  _scrollToPos = position;
  _isForced = true;
  if (forceCameraSnap) TranslateMap((position - _nodeRoot->LocalPosition()) * scrollFactors);
}

// --- each frame

void MapManager::OnFrame() {
  if (!_isMapLoaded) return;
  const Vec3 way = (_scrollToPos - _nodeRoot->LocalPosition()) * scrollFactors;

  // A resting finger sends no events, so each of its steps must count only once.
  Vec3 step = _isDragging ? std::exchange(_scrollDir, Vec3(0)) * scrollFactors : way;
  if (!std::exchange(_isForced, false)) step = HeldNearNodes(step);
  if (IsAtRest(step)) return;
  if (!_isDragging) step *= std::min(scrollDamping * Clock::FrameTime(), 1.0f);
  TranslateMap(step);
  if (IsAtRest(step)) _scrollToPos = _nodeRoot->LocalPosition();
}

// The further the view is from the nodes, the less a drag moves it, and the harder it is pulled back.
Vec3 MapManager::HeldNearNodes(Vec3 step) const {
  const Bounds nodes = Bounds::Around(_nodeRoot->Position() - _mapBounds.Center(), _mapBounds.Size());
  const Vec3 view = mapRoot->Position();
  if (nodes.Contains(view)) return step;
  const Vec3 back = Normalize(nodes.Center() - view);
  const float near = Clamp01(1 - nodes.Hit({view, back}).value_or(0) / margin);
  if (_isDragging) return step * near * (2 - near);
  return back * margin * scrollFactors * pull * (1 - near);
}

void MapManager::TranslateMap(Vec3 dir) {
  _nodeRoot->SetLocalPosition(_nodeRoot->LocalPosition() + dir);
}

Vec2 MapManager::mapCameraOffset() const {
  if (!_mapUI || !_selectedNode) return Vec2(0);
  return {_mapUI->mapFrame->LocalRect().w / UIRoot::VisiblePart().w, 0};
}
