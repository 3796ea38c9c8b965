#pragma once

#include "game/combat/view/camera/CameraShakeEvent.h"
#include "game/combat/view/camera/CombatCameraStrategy.h"
#include "game/render/BattleSpeed.h"

class TacticalCameraNode;

// The camera of a battle: it stays at the selected layout's camera node, and only shakes. The value of a
// CombatCamera::CameraShakeEvent is a ShakeData, a strength, a jolt as a Vec3, or nothing.
class CombatCameraTacticalStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraTacticalStrategy>& type) { type.Base<CombatCameraStrategy>(); }
  static void AlignCameraToNode(CombatCamera& camera, const TacticalCameraNode& node);

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Tactical; }
  void OnEnterMode(const std::any& param) override;
  void OnExitMode() override { _heard.End(); }
  void CameraUpdate() override;
  void ClearShake() { _shakeEvents.clear(); }

 private:
  void TakeNode();

  BattleSpeed _speed;
  std::vector<CameraShakeEvent> _shakeEvents;
  Vec2 _screen = Vec2(0);  // the size for which the node was chosen
  Listening _heard;
};
