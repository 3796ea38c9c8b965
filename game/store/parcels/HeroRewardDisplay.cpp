#include "game/store/parcels/HeroRewardDisplay.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"

void RewardDisplay::End() {
  if (std::exchange(_isVisible, false)) _onDismissed();
}

HeroRewardDisplay::HeroRewardDisplay(Ref<CharacterSpawner> spawner, Ref<AmbientSpawnNode> spawnNode,
                                     Ref<Object> character, Action<> onDismissed)
    : RewardDisplay(std::move(onDismissed)),
      _spawner(std::move(spawner)),
      _spawnNode(std::move(spawnNode)),
      _character(std::move(character)) {}

void HeroRewardDisplay::Update(Component& scheduler, float deltaTime) {
  if (_isDismissing) return;
  _shownFor += deltaTime;
  if (_shownFor >= autodismissTimeSecs) scheduler.Start(DismissAnimated(), this);
}

void HeroRewardDisplay::DismissImmediately() {
  _isDismissing = true;
  if (_spawner) _spawner->Despawn(_spawnNode);
  End();
}

// A figure without animations makes no gesture, and stays in its place.
Routine HeroRewardDisplay::DismissAnimated() {
  _isDismissing = true;
  const auto animation = _character ? _character->Get<CharacterAnimationController>() : nullptr;
  if (animation) {
    animation->ForceCrossFade(disappearAnimation);
    co_await Seconds(1);
    if (_character) PlayDismissEffect();
    co_await Seconds(1);
    if (_spawner && IsVisible()) _spawner->Despawn(_spawnNode);
  }
  End();
}

void HeroRewardDisplay::PlayDismissEffect() const {
  const auto start = [character = _character](VFXBase& effect) {
    effect.StartEffect(character ? character->Position() : Vec3(0));
  };
  if (!dismissEffect.empty()) App().GetVFXManager().CreateEffect(dismissEffect, start);
}
