#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

class CombatCameraNode;

// Behind the figures of a scene the camera comes down to people's eyes: it stands at the nearest "SceneView"
// of the place, and goes back to what it did as soon as the scene is over. Whoever else moves it meanwhile
// keeps it.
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
  float _fov = 0;  // as the window's shape wants it
};
