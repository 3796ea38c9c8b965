#include "game/render/VFXManager.h"

#include "engine/drawing/ParticleSystem.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/OptionsManager.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/data/config/GlobalConfigManager.h"

void VFXManager::Setup(const OstrelApp& app) {
  _app = &app;
  _playbackRate = app.GetOptionsManager().GetFloat(OptionsManager::AnimationSpeedKey,
                                                   app.GetGlobalConfig().combatAnimationSpeedNormal);
  _maxParticles =
      app.GetQualitySettingsManager().GetExtra(QualitySetting::PROP_EXTRA_MAX_VFX_PARTICLES).value_or(100);
}

void VFXManager::Teardown() {
  for (const Ref<VFXBase>& effect : _runningEffects) {
    if (effect) effect->life = -1;
  }
  OnLateUpdate();
  _app = nullptr;
}

void VFXManager::CreateEffect(const std::string& effectPrefab, Action<VFXBase&> onCreated) {
  if (!_app || !_app->GetAssetManager().IsSetup()) return;
  const auto loaded = [this, effectPrefab,
                       onCreated = std::move(onCreated)](const AssetHandle<Template>& handle) {
    OnVFXLoaded(effectPrefab, handle, onCreated);
  };
  _app->GetAssetManager().LoadAssetAsync<Template>(effectPrefab, {this, loaded});
}

void VFXManager::OnVFXLoaded(const std::string& effectPrefab, const AssetHandle<Template>& handle,
                             const Action<VFXBase&>& onCreated) {
  if (!handle.IsLoaded() || !handle.Asset()->Root().Get<VFXBase>()) {
    return LoggingManager::LogWarning("Effect prefab is null: " + effectPrefab);
  }
  const Ref<VFXBase> effect = Object::Copy(handle.Asset()->Root(), Vec3(0), Quat(1, 0, 0, 0))->Get<VFXBase>();
  effect->assetHandle = handle.Clone();
  effect->SetMaxParticlesAndRate(_maxParticles, _playbackRate);
  _runningEffects.push_back(effect);
  onCreated(*effect);
}

void VFXManager::OnLateUpdate() {
  for (size_t i = 0; i < _runningEffects.size();) {
    const Ref<VFXBase> effect = _runningEffects[i];
    if (effect && !effect->IsDead()) {
      ++i;
      continue;
    }
    _runningEffects.erase(_runningEffects.begin() + static_cast<ptrdiff_t>(i));
    if (effect) DestroyVFX(*effect);
  }
}

void VFXManager::DestroyVFX(VFXBase& effect) {
  if (effect.fadeOutWhenDead) {
    effect.MainParticleSystem()->StopEmitting();
    if (effect.destroyWhenDead) Object::DestroyAfter(&effect.Owner(), effect.Duration());
    return;
  }
  effect.Owner().SetActive(false);
  if (effect.destroyWhenDead) Object::Destroy(Ref<Object>(&effect.Owner()));
}
