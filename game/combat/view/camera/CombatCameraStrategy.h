#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class CombatCamera;

JSON_ENUM(CombatCameraStrategyKey, None, Drift, FreeRoam, Offset, Procedural, User, SkyholmUserControl,
          SkyholmSecurityCam, Zoom, Tactical, Dolly);

// One way to move the camera. It stands beside the CombatCamera, and while it is the current one it says in
// every frame where that shall be.
class CombatCameraStrategy : public Component {
 public:
  static void Describe(Type<CombatCameraStrategy>& type) { type.Base<Component>(); }

  virtual CombatCameraStrategyKey Key() const = 0;
  virtual void CameraUpdate() = 0;
  virtual void OnEnterMode(const std::any& /*param*/) {}
  virtual void OnExitMode() {}

 protected:
  // How far a move has come that began then and lasts so long, from 0 to 1.
  static float Progress(double began, float duration);

  Ref<CombatCamera> _camera;

 private:
  friend class CombatCamera;
};
