#include "game/hub/VFXCoordinator.h"

#include "game/common/OstrelApp.h"
#include "game/render/vfx/VFXManager.h"

void VFXCoordinator::PlayEffect(const std::string& name, Action<VFXBase&> onCreate) {
  if (std::exchange(_currentEffectName, name) == name) return;
  const auto start = [this, onCreate](VFXBase& effect) {
    if (_currentEffectName.empty() || !_reference) return effect.EndEffect();  // it comes too late
    if (const Ref<VFXBase> before = std::exchange(_currentEffect, &effect)) before->EndEffect();
    effect.SetAttactmentPoints(nullptr, nullptr);
    effect.StartEffect(_reference->Position());
    onCreate(effect);
  };
  _app.GetVFXManager().CreateEffect(name, {this, start});
}

void VFXCoordinator::StopEffect() {
  _currentEffectName.clear();
  if (const Ref<VFXBase> effect = std::exchange(_currentEffect, nullptr)) effect->EndEffect();
}
