#pragma once

#include "engine/objects/Object.h"

// Where a camera stands and how it sees: a mark in the scene.
class CombatCameraNode final : public Component {
 public:
  static void Describe(Type<CombatCameraNode>& type);

  float fov = 60, nearClipPlane = 1, farClipPlane = 100;
};
