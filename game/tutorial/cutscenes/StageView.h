#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

class CombatCameraNode;

// Moves the camera down to eye level behind the figures of a cutscene. It uses the nearest "SceneView" in the
// place, and returns the camera afterwards. If other code moves the camera in the meantime, it stays there.
class StageView final : public Component {
 public:
  static void Describe(Type<StageView>& type) { type.Base<Component>(); }

  void OnSwitchedOn() override;
  void OnSwitchedOff() override { GiveBack(); }
  void OnFrame() override;

 private:
  bool HasCamera() const;
  void TakeOver();
  void Look();
  void GiveBack();

  Ref<CombatCamera> _camera;
  Ref<CombatCameraNode> _view;
  CombatCameraStrategyKey _before{};
  float _fov = 0;  // for the current shape of the window
};
