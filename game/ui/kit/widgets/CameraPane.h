#pragma once

#include "engine/toolkit/Widget.h"

class Camera;

// On a widget: shows the picture of a scene's camera in this place, not on the whole screen.
class CameraPane final : public Component {
 public:
  static void Describe(Type<CameraPane>& type);

  Ref<Camera> view;  // without one, the main camera

  void OnLateFrame() override;
  void OnSwitchedOff() override;
};
