#include "game/combat/view/camera/CombatCamera.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/References.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<CombatCamera> registered;

void CombatCamera::Describe(Type<CombatCamera>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatCamera, defaultStrategy, nearClipPlane, farClipPlane);
}

void CombatCamera::OnFirstFrame() {
  if (!IsSetup()) Setup();
}

void CombatCamera::Setup() {
  _camera = Owner().Get<Camera>();
  _strategies.clear();
  for (const std::unique_ptr<Component>& component : Owner().Components()) {
    if (auto* strategy = dynamic_cast<CombatCameraStrategy*>(component.get())) AddStrategy(*strategy);
  }

  _targetPositionOffset = Vec3(0);
  _targetPose = CameraPose::Of(Owner());
  _targetLens = {nearClipPlane, farClipPlane, _camera ? _camera->fieldOfView : 0};
  if (defaultStrategy) SwitchMode(defaultStrategy->Key());
  WritePose(Vec3(0));
  WriteLens();

  if (OstrelApp::Instance())
    App().GetUIManager().blockCamLateUpdate = {this, &CombatCamera::blockLateUpdateForCamera};
}

void CombatCamera::Teardown() {
  if (const Ref<CombatCameraStrategy> current = std::exchange(_currentStrategy, nullptr))
    current->OnExitMode();
  _strategies.clear();
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) {
    Action<bool>& told = app->GetUIManager().blockCamLateUpdate;
    if (told == Action<bool>(this, &CombatCamera::blockLateUpdateForCamera)) told = nullptr;
  }
  _camera = nullptr;
}

// --- strategies

Ref<CombatCameraStrategy> CombatCamera::GetStrategy(Key key) const {
  const auto found = _strategies.find(key);
  return found == _strategies.end() ? nullptr : found->second;
}

void CombatCamera::AddStrategy(CombatCameraStrategy& strategy) {
  if (_strategies.try_emplace(strategy.Key(), &strategy).second) strategy._camera = this;
}

Ref<CombatCameraStrategy> CombatCamera::SwitchMode(Key mode, const std::any& param) {
  for (const Action<>& callback : std::exchange(_nextModeSwitch, {})) callback();
  if (mode == Mode()) return _currentStrategy;
  if (IsLocked()) return nullptr;
  const Ref<CombatCameraStrategy> next = GetStrategy(mode);
  if (!next) {
    LoggingManager::LogError("Invalid camera mode: " + std::string(Json::NameOf(mode)));
    return nullptr;
  }

  if (_currentStrategy) _currentStrategy->OnExitMode();
  _currentStrategy = next;
  next->OnEnterMode(param);
  _targetPositionOffset = Vec3(0);
  return next;
}

void CombatCamera::LockMode(Key mode) {
  if (mode == Mode()) _lockedMode = mode;
}

void CombatCamera::UnlockMode(Key mode) {
  if (mode == _lockedMode) _lockedMode = Key::None;
}

// --- the target

void CombatCamera::SetTargetPose(const CameraPose& pose) {
  _targetPose = pose;
  _isDirty = true;
}

void CombatCamera::SetTargetPositionOffset(Vec3 offset) {
  _targetPositionOffset = offset;
  _isDirty = true;
}

void CombatCamera::SetTargetPlanes(float nearPlane, float farPlane) {
  _targetLens.nearPlane = nearPlane;
  _targetLens.farPlane = farPlane;
  _isCameraDirty = true;
}

void CombatCamera::SetTargetFoV(float fov) {
  _targetLens.fov = fov;
  _isCameraDirty = true;
}

// --- writing

void CombatCamera::OnLateFrame() {
  if (_currentStrategy) _currentStrategy->CameraUpdate();
  if (std::exchange(_isDirty, false)) WritePose(_targetPositionOffset);
  if (!_blockLateCamUpdate && std::exchange(_isCameraDirty, false)) WriteLens();
}

void CombatCamera::ForceUpdate() {
  _isDirty = _isCameraDirty = false;
  WritePose(Vec3(0));
  WriteLens();
}

void CombatCamera::WritePose(Vec3 offset) {
  _currentPose = {_targetPose.position + offset, Normalize(_targetPose.forward), Normalize(_targetPose.up)};
  Owner().SetPosition(_currentPose.position);
  Owner().SetRotation(LookRotation(_currentPose.forward, _currentPose.up));
}

void CombatCamera::WriteLens() {
  _currentLens = _targetLens;
  const Ref<Camera> camera = Owner().Get<Camera>();
  if (!camera) return;
  camera->nearPlane = _currentLens.nearPlane;
  camera->farPlane = _currentLens.farPlane;
  camera->fieldOfView = _currentLens.fov;
}
