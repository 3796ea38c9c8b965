#include "game/tutorial/cutscenes/StageView.h"

#include "engine/objects/World.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"

static const Json::Registered<StageView> registered;

void StageView::OnSwitchedOn() {
  _camera = World::FindFirst<CombatCamera>();
  std::vector<Ref<CombatCameraNode>> views = World::FindAll<CombatCameraNode>();
  std::erase_if(views, [](const auto& view) { return view->Owner().Name() != "SceneView"; });
  if (!_camera || !_camera->IsSetup() || views.empty()) return;
  const auto distance = [this](const Ref<CombatCameraNode>& view) {
    return Distance(view->Owner().Position(), _camera->TargetPose().position);
  };
  _before = _camera->Mode();
  TakeOver();
  _view = std::ranges::min(views, {}, distance);
  if (_camera->SwitchMode(CombatCamera::Key::Zoom)) Look();
}

// Takes the camera over from the last cutscene, whose screen may still exist.
void StageView::TakeOver() {
  for (const Ref<StageView>& other : World::FindAll<StageView>()) {
    if (other == this || !other->HasCamera()) continue;
    _before = other->_before;
    other->_view = nullptr;
  }
}

void StageView::Look() {
  _fov = _view->FoVForWindow();
  As<CombatCameraZoomStrategy>(_camera->CurrentStrategy())->Snap(*_view);
  _camera->ForceUpdate();  // because the light of the figures depends on the camera's position
}

bool StageView::HasCamera() const {
  return _camera && _view && _camera->Mode() == CombatCamera::Key::Zoom &&
         _camera->TargetPose().position == _view->Owner().Position();
}

void StageView::OnFrame() {
  if (HasCamera() && _fov != _view->FoVForWindow()) Look();
}

void StageView::GiveBack() {
  if (HasCamera() && _before != CombatCamera::Key::None) _camera->SwitchMode(_before);
  _view = nullptr;
}
