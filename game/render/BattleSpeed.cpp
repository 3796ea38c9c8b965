#include "game/render/BattleSpeed.h"

#include "engine/base/Clock.h"
#include "game/combat/sim/BattleModel.h"

float BattleSpeed::FrameTime() const {
  return Clock::FrameTime() * chosen * modifier;
}

void BattleSpeed::Follow(EventManager& events, Listening& heard) {
  const auto choose = [this](const float& speed) { chosen = speed; };
  const auto modify = [this](const float& factor) { modifier = factor; };
  heard.On(events, BattleModel::CombatAnimationSpeedChangeEventName, {choose});
  heard.On(events, BattleModel::CombatAnimationSpeedApplyModifierEventName, {modify});
}
