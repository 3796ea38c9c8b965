#pragma once

#include "game/render/vfx/VFXBase.h"

// An effect that flies from its start to its end, straight or in an arc, and dies there. The effects that it
// breaks into show the impact. Its `life` only has to be longer than the flight.
//
//   {"class": "VFXProjectile", "type": "WorldStart", "life": 2, "velocity": 14, "arcHeight": 1,
//    "faceTarget": true, "breakIntoVFXPrefabs": ["Impact"]}
class VFXProjectile final : public VFXBase {
 public:
  static void Describe(Type<VFXProjectile>& type);

  float velocity = 1;      // units per second
  float turnSpeed = 0.1f;  // how quickly it follows a moving target
  float hitRadius = 0.5f;
  bool followTarget = true;
  bool faceTarget = false;  // its forward axis points in the direction of flight
  bool rotateProjectile = false;
  float maxDistance = 100;
  float arcWidth = 0, arcHeight = 0;
  Vec3 rotationAxis = Vec3(0, 0, 1);
  float rotationSpeed = 0;  // degrees per second

 private:
  void OnStartEffect(Vec3 start, Vec3 end) override;
  void OnUpdate() override;

  void Home(float seconds);
  void Bend();
  void Fly(float seconds);
  bool HasArrived() const;

  Vec3 _forward = Vec3(0, 0, 1);
  Vec3 _startPos = Vec3(0), _endPos = Vec3(0);
};
