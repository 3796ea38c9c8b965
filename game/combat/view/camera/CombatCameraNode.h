#pragma once

#include "engine/objects/Object.h"

// Marks a camera position in the scene, with the settings of the lens.
class CombatCameraNode final : public Component {
 public:
  static void Describe(Type<CombatCameraNode>& type);

  float fov = 60, nearClipPlane = 1, farClipPlane = 100;
  float narrowest = 4.0f / 3;  // width / height

  // A narrower window still shows as much to the sides, and more above and below.
  float FoVForWindow() const { return FoVForWindow(fov, narrowest); }
  static float FoVForWindow(float fov, float narrowest);
};
