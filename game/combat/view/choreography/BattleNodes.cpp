#include "game/combat/view/choreography/BattleNodes.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"

// --- damage

void ChoreographyNodeApplyDamage::OnStart(const Performance& performance) {
  BattleModel& battle = *performance.battleModel;
  for (const std::string& target : performance.targetPerformerIDs)
    battle.UpdateCombatantView(performance.sourcePerformerID, target);
  battle.Events().TriggerEvent(ChoreographySequencer::OnAnimationTriggerEventName,
                               {performance.id, std::string(TypeID)});
}

// --- speed

void ChoreographyNodeApplySpeedModifier::Describe(Json::Type<ChoreographyNodeApplySpeedModifier>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeApplySpeedModifier, frames, speedModifier, instigator);
}

static void SetSpeedModifier(BattleModel& battle, float modifier) {
  battle.AnimationSpeedModifier = Near(modifier, 1) ? 1 : modifier;  // rounding errors must not add up
  battle.Events().TriggerEvent(BattleModel::CombatAnimationSpeedApplyModifierEventName,
                               battle.AnimationSpeedModifier);
}

bool ChoreographyNodeApplySpeedModifier::ShouldApply(const Performance& performance) const {
  if (instigator == SpeedModifierInstigator::All) return true;
  const Ref<TacticalPerformer> source = performance.Source();
  if (!source || !source->IsAttacker()) return false;
  const CombatantInstance* hero = performance.battleModel->LastInstigator;
  return instigator == SpeedModifierInstigator::PlayerControlTeam || !hero ||
         hero->Id() == performance.sourcePerformerID;
}

void ChoreographyNodeApplySpeedModifier::OnStart(const Performance& performance) {
  if (!ShouldApply(performance)) return;
  if (speedModifier <= 0) {
    return LoggingManager::Log("ChoreographyNodeApplySpeedModifier::OnStart _speedModifier (" +
                               Json::Value(speedModifier).Text() + ") can't be zero");
  }
  if (frames <= 0 || std::ranges::count(_appliedBy, performance.id)) return;
  _appliedBy.push_back(performance.id);
  SetSpeedModifier(*performance.battleModel, performance.battleModel->AnimationSpeedModifier * speedModifier);
}

void ChoreographyNodeApplySpeedModifier::OnEnd(const Performance& performance) {
  if (std::erase(_appliedBy, performance.id) == 0) return;
  SetSpeedModifier(*performance.battleModel, performance.battleModel->AnimationSpeedModifier / speedModifier);
}

// --- the others

void ChoreographyNodeEvent::Describe(Json::Type<ChoreographyNodeEvent>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeEvent, gameEvent);
}

void ChoreographyNodeEvent::OnStart(const Performance& performance) {
  performance.battleModel->ChoreographyForceInputDesired = gameEvent == EventType::ForceInputDesired;
}

void ChoreographyNodeTextEffect::Describe(Json::Type<ChoreographyNodeTextEffect>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeTextEffect, locKey, colorName, iconSpriteName, behavior);
}

void ChoreographyNodeVisibility::Describe(Json::Type<ChoreographyNodeVisibility>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeVisibility, visibility);
}

void ChoreographyNodeVisibility::OnStart(const Performance& performance) {
  performance.battleModel->Events().QueueEvent(PerformerVisibilityChangeEvent, visibility);
  if (const Ref<TacticalPerformer> source = performance.Source()) source->AttemptVisibilityChange(visibility);
}
