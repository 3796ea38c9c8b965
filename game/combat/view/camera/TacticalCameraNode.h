#pragma once

#include "engine/objects/Object.h"

// Where the camera rests in a battle, and how it sees: a mark in an encounter's layout.
class TacticalCameraNode final : public Component {
 public:
  static void Describe(Type<TacticalCameraNode>& type);

  float nearPlane = 1, farPlane = 250, fov = 45;

  // An upright window shows as much to the sides as one of 4:3, in which everybody stands, and more above and
  // below.
  float FoVForWindow() const;
};
