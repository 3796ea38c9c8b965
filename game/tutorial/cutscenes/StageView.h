#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

class CombatCameraNode;

// Behind the figures of a scene the camera comes down to people's eyes: while this is on, it stands at the
// nearest "SceneView" of the place, and then goes back to what it did. Whoever else moves it keeps it.
class StageView final : public Component {
 public:
  static void Describe(Type<StageView>& type) { type.Base<Component>(); }

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

 private:
  bool HasCamera() const;
  void Look();

  Ref<CombatCamera> _camera;
  Ref<CombatCameraNode> _view;
  CombatCameraStrategyKey _before{};
  float _fov = 0;  // as the window's shape wants it
};
