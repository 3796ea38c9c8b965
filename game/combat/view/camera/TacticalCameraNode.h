#pragma once

#include "engine/objects/Object.h"

// Marks where the camera stays during a battle, in an encounter's layout, with the settings of the lens.
class TacticalCameraNode final : public Component {
 public:
  static void Describe(Type<TacticalCameraNode>& type);

  float nearPlane = 1, farPlane = 250, fov = 45;

  // A window narrower than 4:3 shows just as much to the sides, so that everybody stays visible, and more
  // above and below.
  float FoVForWindow() const;
};
