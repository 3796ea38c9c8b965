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
  _view = std::ranges::min(views, {}, [this](const Ref<CombatCameraNode>& view) {
    return Distance(view->Owner().Position(), _camera->TargetPose().position);
  });
  _before = _camera->Mode();
  if (_camera->SwitchMode(CombatCamera::Key::Zoom)) Look();
}

void StageView::Look() {
  _fov = _view->FoVForWindow();
  As<CombatCameraZoomStrategy>(_camera->CurrentStrategy())->Snap(*_view);
  _camera->ForceUpdate();  // the figures' light is measured from there
}

bool StageView::HasCamera() const {
  return _camera && _view && _camera->Mode() == CombatCamera::Key::Zoom &&
         _camera->TargetPose().position == _view->Owner().Position();
}

void StageView::OnFrame() {
  if (HasCamera() && _fov != _view->FoVForWindow()) Look();
}

void StageView::OnSwitchedOff() {
  if (HasCamera()) _camera->SwitchMode(_before);
}
