#pragma once

#include "engine/base/Math.h"

// One shake of the camera: sine waves along a direction, each faster and weaker than the one before.
class CameraShakeEvent {
 public:
  struct ShakeData {
    int32_t frames = 8;
    Vec3 vibrationalDirection{0, 1, 0};
    float instability = 1;     // the phase shift between two waves, in half turns
    float strength = 1;        // of all waves together, in meters
    float speed = 3;           // of the first wave, in radians per second
    int32_t complexity = 5;    // waves besides the first
    float smoothness = 0.25f;  // how much weaker the last one is
    float dampen = 0;          // the part of the duration before it begins to fade
    static void Describe(Type<ShakeData>& type);

    static ShakeData Along(Vec3 jolt);  // along the largest component of `jolt`, as strong as `jolt` is long
  };
  static inline float CameraShakeDefaultSpeedMultiplier = 1, CameraShakeDefaultStrengthMultiplier = 1;

  explicit CameraShakeEvent(const ShakeData& data);

  // Adds its displacement to `target`. Returns true when the shake is over.
  bool Update(float dt, Vec3& target);
  float PercentComplete() const { return _totalTime > 0 ? Clamp01(_timeElapsed / _totalTime) : 1; }
  void Reset() { _timeElapsed = 0; }

 private:
  struct Axis {
    float strength, speed, instability;
  };

  Vec3 _direction;
  float _timeElapsed = 0, _totalTime, _dampen;
  std::vector<Axis> _axes;
};
