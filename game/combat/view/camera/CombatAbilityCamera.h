#pragma once

#include "engine/objects/Object.h"
#include "game/combat/view/choreography/AnimationCurves.h"

// The flight of a camera as a component, for editing. Battles play a ChoreographyCamera instead. In the
// curves, time goes from 0 at the start to 1 at the end.
class CombatAbilityCamera final : public Component {
 public:
  static void Describe(Type<CombatAbilityCamera>& type);

  Curve translateX, translateY, translateZ, rotateX, rotateY, rotateZ, rotateW, fov;
  int32_t totalFrames = 0;

  std::array<Curve*, 8> GetCurves() {
    return {&translateX, &translateY, &translateZ, &rotateX, &rotateY, &rotateZ, &rotateW, &fov};
  }
  AnimationCurveVector PositionAt(float progress) {
    return {{&translateX, &translateY, &translateZ}, progress};
  }
  AnimationCurveQuaternion RotationAt(float progress) {
    return {{&rotateX, &rotateY, &rotateZ, &rotateW}, progress};
  }

  void UpdateAnimationLength(int32_t numFrames);  // each key keeps its frame
  void DeepCopyFrom(CombatAbilityCamera& source);
};
