#include "game/render/vfx/VFXManager.h"

#include "engine/drawing/ParticleSystem.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"

static const Managed<VFXManager> managed({.setUp = &VFXManager::Setup,
                                          .lateUpdate = &VFXManager::OnLateUpdate,
                                          .tearDown = &VFXManager::Teardown});

VFXManager& OstrelApp::GetVFXManager() const {
  return managed.Of(*this);
}

void VFXManager::Setup(OstrelApp& app) {
  _app = &app;
  // Ignores the stored speed, which differs only if the game was closed in a paused or fast battle.
  _speed = {.chosen = app.GetGlobalConfig().combatAnimationSpeedNormal};
  EventManager& events = app.GetEventManager();
  _speed.Follow(events, _heard);
  _heard.On(events, BattleModel::CombatAnimationSpeedChangeEventName, {this, &VFXManager::ApplySpeed});
  _heard.On(events, BattleModel::CombatAnimationSpeedApplyModifierEventName, {this, &VFXManager::ApplySpeed});
}

void VFXManager::Teardown() {
  _heard.End();
  for (const Ref<VFXBase>& effect : _runningEffects) {
    if (effect) effect->life = -1;
  }
  OnLateUpdate();
  _runningEffects.clear();
  _app = nullptr;
}

// --- creating

void VFXManager::CreateEffect(const std::string& effectPrefab, Action<VFXBase&> callback) {
  if (!_app || !_app->GetAssetManager().IsSetup()) return;
  const auto onLoaded = [this, effectPrefab, callback](const AssetHandle<Template>& handle) {
    if (callback.FellSilent()) return;  // nobody would start the effect, so it would never end
    const Ref<Template> loaded = handle.Asset();
    const Ref<VFXBase> effect = loaded ? Instantiate(loaded->Root(), Vec3(0), handle) : nullptr;
    if (!effect) return LoggingManager::LogWarning("Effect prefab is null: " + effectPrefab);
    callback(*effect);
  };
  _app->GetAssetManager().LoadAssetAsync<Template>(effectPrefab, {this, onLoaded});
}

Ref<VFXBase> VFXManager::CloneEffect(const VFXBase& effect) {
  const Ref<Template> original = effect.assetHandle.Asset();
  return original ? Instantiate(original->Root(), Vec3(0), effect.assetHandle) : nullptr;
}

Ref<VFXBase> VFXManager::CloneEffectFromObject(const VFXBase& asset, Vec3 startPosition) {
  return Instantiate(asset.Owner(), startPosition, asset.assetHandle);
}

Ref<VFXBase> VFXManager::Instantiate(const Object& original, Vec3 position,
                                     const AssetHandle<Template>& handle) {
  if (!original.Get<VFXBase>()) return nullptr;
  const Ref<VFXBase> effect = Object::Copy(original, position, Quat(1, 0, 0, 0))->Get<VFXBase>();
  if (handle) effect->assetHandle = handle.Clone();
  const auto maxParticles = _app->GetQualitySettingsManager().GetExtra("MaxVFXParticles");
  effect->SetMaxParticlesAndRate(maxParticles.value_or(usualMaxParticles), _speed.chosen, _speed.modifier);
  _runningEffects.push_back(effect);
  return effect;
}

// --- running

void VFXManager::OnLateUpdate() {
  // By index, because a dying effect may create new ones.
  for (size_t i = 0; i < _runningEffects.size(); ++i) {
    if (!_runningEffects[i] || !_runningEffects[i]->IsDead()) continue;
    const Ref<VFXBase> effect = std::exchange(_runningEffects[i], nullptr);
    effect->OnDeath();
    DestroyVFX(*effect);
  }
  std::erase(_runningEffects, nullptr);
}

void VFXManager::DestroyVFX(VFXBase& effect) {
  Object& object = effect.Owner();
  if (effect.fadeOutWhenDead) {
    effect.MainParticleSystem()->StopEmitting();
    if (effect.destroyWhenDead) Object::DestroyAfter(&object, effect.Duration());
  } else {
    object.SetActive(false);
    if (effect.destroyWhenDead) Object::Destroy(&object);
  }
}

void VFXManager::ApplySpeed() {
  for (const Ref<VFXBase>& effect : _runningEffects) {
    if (!effect || effect->IsDead()) continue;
    effect->UpdatePlaybackRate(_speed.chosen);
    effect->UpdatePlaybackRateModifier(_speed.modifier);
  }
}
