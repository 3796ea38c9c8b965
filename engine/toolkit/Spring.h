#pragma once

#include "engine/objects/Handlers.h"

// Pulls its object to a place, quickly at first and gently at the end. On a panel the clipping stays where it
// is.
class Spring final : public Component {
 public:
  static void Describe(Type<Spring>& type);
  // Takes the object's spring over if it has one; its callbacks from before are dropped.
  static Spring& Begin(Object& object, Vec3 target, float strength = 8);
  static void Stop(Object& object);

  Vec3 target = Vec3(0);
  float strength = 8;
  Handlers onFinished;

  // How far a momentum, in units for each 60th of a second, leads in a time; it fades meanwhile.
  static Vec3 Dampen(Vec3& momentum, float strength, float seconds);

  void OnFrame() override;
};
