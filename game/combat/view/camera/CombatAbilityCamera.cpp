#include "game/combat/view/camera/CombatAbilityCamera.h"

static const Json::Registered<CombatAbilityCamera> registered;

void CombatAbilityCamera::Describe(Type<CombatAbilityCamera>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatAbilityCamera, translateX, translateY, translateZ, rotateX, rotateY, rotateZ, rotateW,
              fov, totalFrames);
}

void CombatAbilityCamera::UpdateAnimationLength(int32_t numFrames) {
  const int32_t before = std::exchange(totalFrames, numFrames);
  if (before <= 0 || numFrames <= 0) return;
  for (Curve* curve : GetCurves()) {
    std::vector<Curve::Key> keys = curve->Keys();
    for (Curve::Key& key : keys) key.time *= static_cast<float>(before) / static_cast<float>(numFrames);
    *curve = Curve(std::move(keys));
  }
}

void CombatAbilityCamera::DeepCopyFrom(CombatAbilityCamera& source) {
  for (size_t i = 0; i < GetCurves().size(); ++i) *GetCurves()[i] = *source.GetCurves()[i];
}
