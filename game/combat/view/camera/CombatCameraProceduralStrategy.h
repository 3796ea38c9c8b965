#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"
#include "game/render/BattleSpeed.h"

class ChoreographyCamera;

// Flies the camera along the curves of a ChoreographyCamera, in battle time, and then holds the last pose.
// The curves are relative to a host, an object that exists as long as the flight. The camera does not become
// a child of the host, or it could be destroyed together with the host's parent.
class CombatCameraProceduralStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraProceduralStrategy>& type) { type.Base<CombatCameraStrategy>(); }

  float currentFrame = 0;

  // `position` and `rotation` are those of the host. They are relative to `parent` if there is one.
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
