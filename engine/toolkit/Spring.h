#pragma once

#include "engine/objects/Handlers.h"

// Pulls its object to a place, quickly at first and gently at the end. On a panel, the clipping does not
// move.
class Spring final : public Component {
 public:
  static void Describe(Type<Spring>& type);
  // Uses the object's spring if it already has one, and drops its earlier callbacks.
  static Spring& Begin(Object& object, Vec3 target, float strength = 8);
  static void Stop(Object& object);

  Vec3 target = Vec3(0);
  float strength = 8;
  Handlers onFinished;

  // How far a momentum, in units per 60th of a second, moves something in this time. Meanwhile, it fades.
  static Vec3 Dampen(Vec3& momentum, float strength, float seconds);

  void OnFrame() override;
};
