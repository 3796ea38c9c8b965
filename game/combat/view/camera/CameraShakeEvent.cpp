#include "game/combat/view/camera/CameraShakeEvent.h"

#include "game/render/motion/CharacterAnimationController.h"

void CameraShakeEvent::ShakeData::Describe(Type<ShakeData>& type) {
  JSON_FIELDS(ShakeData, frames, vibrationalDirection, instability, strength, speed, complexity, smoothness,
              dampen);
}

CameraShakeEvent::ShakeData CameraShakeEvent::ShakeData::Along(Vec3 jolt) {
  const int32_t main = jolt.x > jolt.y && jolt.x > jolt.z ? 0 : jolt.y > jolt.z ? 1 : 2;
  const float others = std::max(jolt[(main + 1) % 3], jolt[(main + 2) % 3]);
  ShakeData data{.vibrationalDirection = Vec3(0), .strength = Length(jolt)};
  data.vibrationalDirection[main] = 1;
  data.instability = jolt[main] != 0 ? others / jolt[main] : 0;
  return data;
}

CameraShakeEvent::CameraShakeEvent(const ShakeData& data)
    : _direction(LookRotation(data.vibrationalDirection) * Vec3(0, 0, 1)),
      _totalTime(static_cast<float>(data.frames) / CharacterAnimationController::AnimationFramerate),
      _dampen(data.dampen) {
  const auto last = static_cast<float>(data.complexity);
  for (float i = 0; i <= last; ++i) {
    const float weight = 1 - (last > 0 ? i / last : 1) * Clamp01(data.smoothness);
    _axes.push_back({CameraShakeDefaultStrengthMultiplier * data.strength / (last + 1) * weight,
                     (i + 1) * data.speed * CameraShakeDefaultSpeedMultiplier,
                     (i + 1) * Pi * data.instability});
  }
}

bool CameraShakeEvent::Update(float dt, Vec3& target) {
  if (_totalTime <= 0) return true;
  const float progress = PercentComplete();
  const float time = std::exchange(_timeElapsed, _timeElapsed + dt);
  const float envelope = _dampen >= 1 || progress < _dampen ? 1 : 1 - (progress - _dampen) / (1 - _dampen);
  for (const Axis& wave : _axes)
    target += _direction * (std::sin(wave.speed * time + wave.instability) * wave.strength * envelope);
  return time > _totalTime;
}
