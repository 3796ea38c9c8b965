#pragma once

#include "engine/base/Curve.h"
#include "engine/content/Asset.h"

// The flight of a cinematic camera ("NAME.camera.json"): its position, angles and field of view, as curves in
// which time goes from 0 at the start to 1 at the end.
class ChoreographyCamera final : public Asset {
 public:
  static constexpr const char* Extension = ".camera.json";
  static void Describe(Type<ChoreographyCamera>& type);

  Curve translateX, translateY, translateZ;
  Curve eulerRotateX, eulerRotateY, eulerRotateZ;
  Curve fov;
  int32_t totalFrames = 1;

  Vec3 PositionAt(float progress) const;
  Quat RotationAt(float progress) const;

  void UpdateAnimationLength(int32_t numFrames) { totalFrames = numFrames; }  // stretches the flight
  void DeepCopyFrom(const ChoreographyCamera& source) { *this = source; }
};
