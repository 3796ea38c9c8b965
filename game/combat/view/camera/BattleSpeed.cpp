#include "game/combat/view/camera/BattleSpeed.h"

#include "engine/base/Clock.h"
#include "game/combat/sim/BattleModel.h"

float BattleSpeed::FrameTime() const {
  return Clock::FrameTime() * chosen * modifier;
}

void BattleSpeed::Hear(const IEvent& event) {
  if (const float* speed = event.Read(BattleModel::CombatAnimationSpeedChangeEventName)) chosen = *speed;
  if (const float* factor = event.Read(BattleModel::CombatAnimationSpeedApplyModifierEventName))
    modifier = *factor;
}

void BattleSpeed::Listen(EventManager& events, IEventListener* listener) {
  events.AddListener(listener, BattleModel::CombatAnimationSpeedChangeEventName);
  events.AddListener(listener, BattleModel::CombatAnimationSpeedApplyModifierEventName);
}

void BattleSpeed::StopListening(EventManager& events, IEventListener* listener) {
  events.DetachListener(listener, BattleModel::CombatAnimationSpeedChangeEventName);
  events.DetachListener(listener, BattleModel::CombatAnimationSpeedApplyModifierEventName);
}
