#pragma once

#include "engine/objects/Object.h"

// Where a camera stands and how it sees: a mark in the scene.
class CombatCameraNode final : public Component {
 public:
  static void Describe(Type<CombatCameraNode>& type);

  float fov = 60, nearClipPlane = 1, farClipPlane = 100;
  float narrowest = 4.0f / 3;  // width through height

  // A window that is narrower still shows as much to the sides, and more above and below.
  float FoVForWindow() const { return FoVForWindow(fov, narrowest); }
  static float FoVForWindow(float fov, float narrowest);
};
