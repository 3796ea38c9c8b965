#pragma once

#include "game/cellar/Event.h"
#include "json/Enum.h"

class BattleResultData;
class CombatantInstance;
class StatusEffectSnapshot;
struct AbilitySelectionData;
struct CombatBeginEncounterData;

// Types and events that are shared by records, simulation, view and battle screens. BattleManager derives
// from this, so code that includes it may also write BattleManager::DamageType.
class BattleWords {
 public:
  static constexpr int32_t AttackerFactionID = 0;
  static constexpr int32_t DefenderFactionID = 1;

  JSON_MEMBER_ENUM(DamageType, Unset, DamageTypeA = 1, DamageTypeB = 2, DamageTypeC = 4, DamageTypeD = 8);
  JSON_MEMBER_ENUM(CombatantType, Unset, Hero = 1, Minion = 2, Controller = 4, Bruiser = 8, Striker = 16);
  JSON_MEMBER_ENUM(ImmunityType, Damage, Healing, Death, Buff, Debuff, Stun, AbilityBlock, Enrage, Critical);
  JSON_MEMBER_ENUM(CharactersAffectedType, None, One, Two, Three, Four, All);

  struct SetStatusEffectEventData {
    std::string combatantId;
    std::vector<StatusEffectSnapshot> statusEffects;
  };

  using Combatant = std::shared_ptr<CombatantInstance>;

  static constexpr EventName<> CombatBeginEvent{"CombatBeginEvent"};
  static constexpr EventName<CombatBeginEncounterData> CombatBeginEncounterEvent{"CombatBeginEncounterEvent"};
  // The view has shown an arena's intro, the way to the next encounter, or the outro.
  static constexpr EventName<> CombatFinishedTransitionEvent{"CombatFinishedTransitionEvent"};
  static constexpr EventName<Combatant> CombatantBeginsTurnEventName{"CombatantBeginsTurn"};
  // Before and after each run of choreographies. The simulation waits in between.
  static constexpr EventName<> SequenceBeginEventName{"SequenceBeginEventName"};
  static constexpr EventName<> SequenceCompleteEventName{"SequenceComplete"};

  // The end, in this order: the view has shown everything (true for a victory); the result is known, from the
  // server if it takes part; the BattleManager ends the battle, at once and a frame later.
  static constexpr EventName<bool> AllCombatPerformanceEndedEventName{"CombatFinished"};
  static constexpr EventName<std::shared_ptr<BattleResultData>> BattleFinishedEventName{"BattleFinished"};
  static constexpr EventName<> CombatFinishEvent{"CombatFinishEvent"};
  static constexpr EventName<> BattleWillFinishEvent{"BattleWillFinish"};
  static constexpr EventName<int32_t> TriggerRecallEvent{"TriggerRecallEvent"};  // a faction gives up
  static constexpr EventName<> CombatCancelEventName{
      "CombatCancelEventName"};  // the game is about to restart

  // A player's turn: the controller asks, the simulation passes it on, and the battle screen answers.
  static constexpr EventName<Combatant> RequestSelectAbilityEvent{"RequestSelectAbilityEvent"};
  static constexpr EventName<Combatant> ShouldSelectAbilityEvent{"ShouldSelectAbility"};
  static constexpr EventName<AbilitySelectionData> DidSelectAbilityAndEnemyEvent{"DidSelectAbility"};
  static constexpr EventName<std::string> ValidSelectionEvent{"ValidSelectionEvent"};  // a combatant's id
  static constexpr EventName<std::string> InvalidSelectionEvent{"InvalidSelectionEvent"};
  static constexpr EventName<std::string> AIValidSelectionEvent{"AIValidSelectionEvent"};
  static constexpr EventName<std::string> ShouldSelectTargetEvent{"ShouldSelectTarget"};  // for this move
  static constexpr EventName<> ResetSelectTargetEvent{"ResetSelectTarget"};
  static constexpr EventName<> ClearSelectedTargetEvent{"ClearSelectedTargetEvent"};

  static constexpr EventName<bool> ChangeAutoModeEvent{"ChangeAutoModeEvent"};
  static constexpr EventName<float> ChangeAnimationSpeedEvent{"ChangeAnimationSpeedEvent"};
  static constexpr EventName<> ResignDefendersEvent{"ResignDefendersEvent"};
  static constexpr EventName<SetStatusEffectEventData> CombatStatusSetEvent{"CombatStatusSetEvent"};
};
