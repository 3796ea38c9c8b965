#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class CombatCamera;

JSON_ENUM(CombatCameraStrategyKey, None, Drift, FreeRoam, Offset, Procedural, User, SkyholmUserControl,
          SkyholmSecurityCam, Zoom, Tactical, Dolly);

// One way to move the camera. It is a component beside the CombatCamera. While it is the current strategy, it
// sets the camera's target in every frame.
class CombatCameraStrategy : public Component {
 public:
  static void Describe(Type<CombatCameraStrategy>& type) { type.Base<Component>(); }

  virtual CombatCameraStrategyKey Key() const = 0;
  virtual void CameraUpdate() = 0;
  virtual void OnEnterMode(const std::any& /*param*/) {}
  virtual void OnExitMode() {}

 protected:
  // The progress of a move, from 0 to 1.
  static float Progress(double began, float duration);

  Ref<CombatCamera> _camera;

 private:
  friend class CombatCamera;
};
