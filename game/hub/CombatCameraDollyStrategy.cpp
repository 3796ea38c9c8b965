#include "game/hub/CombatCameraDollyStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Layers.h"
#include "engine/objects/References.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Touch.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmV2Controller.h"

namespace {

const Json::Registered<CombatCameraDollyStrategy> registered;

constexpr float middle = 0.5f;
constexpr float springTime = 1;
constexpr float narrowest = 4.0f / 3;  // of the windows for which it was made

Ref<SkyholmState> Hub() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app ? app->GetGameStateManager().GetState<SkyholmState>(std::string(SkyholmState::StateKey))
             : nullptr;
}

}  // namespace

void CombatCameraDollyStrategy::AnchorsByRatio::Describe(Type<AnchorsByRatio>& type) {
  JSON_FIELDS(AnchorsByRatio, ratio, left, right);
}

void CombatCameraDollyStrategy::Describe(Type<CombatCameraDollyStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(CombatCameraDollyStrategy, Sensitivity, VelocityAmount, VelocityDrag, NearPlane, FarPlane, FOV,
              SpringBounds, BoundCurve, anchors);
  type.Operation("OnPress", &CombatCameraDollyStrategy::OnPress);
  type.Operation("OnDrag", &CombatCameraDollyStrategy::OnDrag);
  type.Operation("OnDragEnd", &CombatCameraDollyStrategy::OnDragEnd);
}

void CombatCameraDollyStrategy::OnEnterMode(const std::any&) {
  _currentAnchors = getAnchors();
  _pos = _driftPos = middle;
  _lastPos = -1;
  _isDragging = _isDragged = false;
  CalculatePosition();
  _camera->ForceUpdate();
  Touch::SetFallThrough(&Owner());
  Setup();
}

void CombatCameraDollyStrategy::Setup() {
  if (const Ref<SkyholmState> hub = Hub()) hub->CreateRoomLabels();
}

void CombatCameraDollyStrategy::OnExitMode() {
  Touch::SetFallThrough(nullptr);
  if (const Ref<SkyholmState> hub = Hub()) hub->DestroyRoomLabels();
}

const CombatCameraDollyStrategy::AnchorsByRatio* CombatCameraDollyStrategy::getAnchors() const {
  const AnchorsByRatio* usual = nullptr;
  for (const AnchorsByRatio& pair : anchors) {
    if (pair.ratio == AspectRatio::GetAspectRatio()) return &pair;
    if (pair.ratio == AspectRatio::Ratio::r_16_9) usual = &pair;
  }
  return usual;
}

// The distance on the ground between two pixels near the middle of the screen, as a share of the camera's
// whole way. Objects in between do not matter.
float CombatCameraDollyStrategy::MeasureOnePixel() const {
  const Ref<Camera> view = _camera->CachedCamera();
  if (!view || !_currentAnchors) return 0;
  const Vec2 center(view->PixelWidth() / 2, view->PixelHeight() / 2);
  constexpr float anyLength = std::numeric_limits<float>::max();
  const auto hit = [&](float x) {
    return CastRay(view->ScreenToRay(center + Vec2(x, 0)), anyLength, Layers::Mask(Layers::Water)).point;
  };
  const float way = Distance(_currentAnchors->left->Position(), _currentAnchors->right->Position());
  return way > 0 ? Distance(hit(1), hit(-1)) / way : 0;
}

// --- the finger

void CombatCameraDollyStrategy::Tell(EventName<> event) const {
  App().GetEventManager().TriggerEvent(event);
}

void CombatCameraDollyStrategy::OnPress(bool) {
  Tell(SkyholmV2Controller::SkyholmPanStartEventName);
  Tell(SkyholmV2Controller::SkyholmPanEndEventName);
}

void CombatCameraDollyStrategy::OnDrag(Vec2 delta) {
  const bool begins = !std::exchange(_isDragging, true);
  if (begins) _onePxToPos = MeasureOnePixel();  // the window may have changed its size
  if (delta.x != 0) _velocity = delta / Touch::Now().lasted;
  _pos = Clamp01(_pos - delta.x * _onePxToPos * Sensitivity);
  _isDragged = true;
  if (begins) Tell(SkyholmV2Controller::SkyholmPanStartEventName);
}

void CombatCameraDollyStrategy::OnDragEnd() {
  _isDragging = false;
  _stoppedDraggingAt = Clock::Time();
  _driftPos = Clamp01(_pos - _velocity.x * _onePxToPos * Sensitivity * VelocityAmount);
  Tell(SkyholmV2Controller::SkyholmPanEndEventName);
}

void CombatCameraDollyStrategy::DriftTo(float place) {
  _driftPos = std::clamp(place, SpringBounds.x, SpringBounds.y);
  _isDragged = false;
}

void CombatCameraDollyStrategy::DriftTo(Vec3 place) {
  if (!_currentAnchors) return;
  const Vec3 left = _currentAnchors->left->Position(), way = _currentAnchors->right->Position() - left;
  DriftTo(Dot(place - left, way) / Dot(way, way));
}

// --- the frame

void CombatCameraDollyStrategy::CameraUpdate() {
  if (!_isDragging) {
    const float bound = std::max(SpringBounds.x, std::min(_pos, SpringBounds.y));
    if (bound != _pos) {
      _pos = _driftPos = Lerp(_pos, bound, Progress(_stoppedDraggingAt, springTime));
    } else if (!Near(_driftPos, _pos)) {
      _pos = Lerp(_pos, _driftPos, Clock::FrameTime() * VelocityDrag);
    }
  }
  CalculatePosition();
}

void CombatCameraDollyStrategy::CalculatePosition() {
  const float fov = CombatCameraNode::FoVForWindow(static_cast<float>(FOV), narrowest);
  const bool isSame = std::exchange(_lastPos, _pos) == _pos && _lastFoV == fov;
  if (!_currentAnchors || isSame) return;
  _lastFoV = fov;
  _camera->SetTargetPose(CameraPose::Between(CameraPose::Of(*_currentAnchors->left),
                                             CameraPose::Of(*_currentAnchors->right), BoundCurve.At(_pos)));
  _camera->SetTargetFoV(fov);
  _camera->SetTargetPlanes(static_cast<float>(NearPlane), static_cast<float>(FarPlane));
}
