#pragma once

#include "game/render/BattleSpeed.h"
#include "game/render/vfx/VFXBase.h"

class OstrelApp;

// Creates effects by name, plays them at the battle's speed and within the device's limits, and removes them
// when their life is over.
class VFXManager final : public Tracked {
 public:
  void Setup(OstrelApp& app);
  void Teardown();
  void OnLateUpdate();

  // The callback must start the effect. If it cannot be loaded, this logs a warning and does not call back.
  void CreateEffect(const std::string& effectPrefab, Action<VFXBase&> callback);
  Ref<VFXBase> CloneEffect(const VFXBase& effect);  // in its original state
  Ref<VFXBase> CloneEffectFromObject(const VFXBase& asset, Vec3 startPosition);

  static void DestroyVFX(VFXBase& effect);  // at once or after fading out, as its layout says

  static void SetGroundPoint(Vec3 groundPoint) { VFXBase::GroundPosition = groundPoint; }
  static void ResetGroundPoint() { SetGroundPoint(Vec3(0)); }

 private:
  static constexpr int32_t usualMaxParticles = 100;

  void ApplySpeed();
  Ref<VFXBase> Instantiate(const Object& original, Vec3 position, const AssetHandle<Template>& handle);

  Ref<OstrelApp> _app;  // set between Setup and Teardown
  std::vector<Ref<VFXBase>> _runningEffects;
  BattleSpeed _speed;
  Listening _heard;
};
