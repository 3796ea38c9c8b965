#include "game/combat/view/camera/CombatCameraTacticalStrategy.h"

#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/TacticalCameraNode.h"
#include "game/common/OstrelApp.h"

namespace {

const Json::Registered<CombatCameraTacticalStrategy> registered;

CameraShakeEvent::ShakeData ShakeOf(const std::any& payload) {
  using ShakeData = CameraShakeEvent::ShakeData;
  if (payload.type() == typeid(ShakeData)) return *Parameter::Read<ShakeData>(payload);
  if (payload.type() == typeid(Vec3)) return ShakeData::Along(*Parameter::Read<Vec3>(payload));
  if (payload.type() == typeid(float)) return {.strength = *Parameter::Read<float>(payload)};
  return {};
}

}  // namespace

void CombatCameraTacticalStrategy::AlignCameraToNode(CombatCamera& camera, const TacticalCameraNode& node) {
  camera.SetTargetPose(CameraPose::Of(node.Owner()));
  camera.SetTargetPlanes(node.nearPlane, node.farPlane);
  camera.SetTargetFoV(node.FoVForWindow());
}

void CombatCameraTacticalStrategy::TakeNode() {
  _screen = Vec2(Graphics::Width(), Graphics::Height());
  const Ref<EncounterNodes> nodes = World::FindFirst<EncounterNodes>();
  const Ref<TacticalEncounterLayout> layout = nodes ? nodes->SelectedLayout() : nullptr;
  if (const Ref<TacticalCameraNode> node = layout ? layout->GetCameraNode() : nullptr)
    AlignCameraToNode(*_camera, *node);
}

void CombatCameraTacticalStrategy::OnEnterMode(const std::any&) {
  TakeNode();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  if (const auto battle = app->GetBattleManager().BattleModel())
    _speed = {battle->GetPlayerPrefsAnimationSpeed(), battle->AnimationSpeedModifier};
  const auto shake = [this](const IEvent& event) { _shakeEvents.emplace_back(ShakeOf(event.GetData())); };
  _heard.OnAny(app->GetEventManager(), {CombatCamera::CameraShakeEvent.name}, {this, shake});
  _speed.Follow(app->GetEventManager(), _heard);
}

void CombatCameraTacticalStrategy::CameraUpdate() {
  if (_screen != Vec2(Graphics::Width(), Graphics::Height())) TakeNode();  // a window can change its shape
  Vec3 offset(0);
  std::erase_if(_shakeEvents,
                [&](CameraShakeEvent& shake) { return shake.Update(_speed.FrameTime(), offset); });
  if (!Near(offset, _camera->TargetPositionOffset())) _camera->SetTargetPositionOffset(offset);
}
