#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"
#include "game/render/BattleSpeed.h"

class ChoreographyCamera;

// Flies the camera along the curves of a ChoreographyCamera, in battle time, and holds their last pose. They
// count from a host: an object that lives as long as the flight. The camera itself stays where it is in the
// tree, so that it cannot perish with the host's parent.
class CombatCameraProceduralStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraProceduralStrategy>& type) { type.Base<CombatCameraStrategy>(); }

  float currentFrame = 0;

  // With a parent, the host's position and rotation count from that.
  void Activate(const ChoreographyCamera& choreography, BattleSpeed speed, Vec3 position, Quat rotation,
                float startFrame, const Ref<Object>& parent);
  void Deactivate();
  Ref<Object> HostTransform() const { return _hostObject; }

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Procedural; }
  void OnExitMode() override { Deactivate(); }
  void CameraUpdate() override;

 private:
  Ref<Object> _hostObject;
  Ref<const ChoreographyCamera> _choreography;
  BattleSpeed _speed;
  bool _isFirstFrame = true;
  Listening _heard;
};
