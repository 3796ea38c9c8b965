#pragma once

#include "game/cellar/HeroStat.h"
#include "game/cellar/RuleEnums.h"

// Moves and status effects in the terms of timelines. The simulation itself uses MoveHistory for the view.

enum class CombatAbilityType : int32_t {
  None,
  DamageCombatAbility,
  HealCombatAbility,
  ReviveCombatAbility,
  DeathCombatAbility,
  RecallCombatAbility,
  BuffCombatAbility,
  DebuffCombatAbility,
  DamageOverTimeCombatAbility,
  DisableCombatAbility,
  HealOverTimeCombatAbility,
  TauntCombatAbility,
  DamageReactCombatAbility,
  HealReactCombatAbility,
  BuffReactCombatAbility,
  DebuffReactCombatAbility,
  DeathReactCombatAbility,
  ReviveReactCombatAbility,
  DamageSelfReactCombatAbility,
  HealSelfReactCombatAbility,
  BuffSelfReactCombatAbility,
  DebuffSelfReactCombatAbility,
  DeathSelfReactCombatAbility,
  ReviveSelfReactCombatAbility,
  DamageImmunityCombatAbility,
  HealImmunityCombatAbility,
  BuffImmunityCombatAbility,
  DebuffImmunityCombatAbility,
  DeathImmunityCombatAbility,
  DisableImmunityCombatAbility,
  TauntImmunityCombatAbility,
  DamageOverTimePurgeCombatAbility,
  HealOverTimePurgeCombatAbility,
  DisablePurgeCombatAbility,
  TauntPurgeCombatAbility,
  BuffPurgeCombatAbility,
  DebuffPurgeCombatAbility,
};

struct StatusEffectTimelineData {
  CombatAbilityType Type = CombatAbilityType::None;
  int32_t Ticks = 0;
  HeroStat Stat = HeroStat::None;
  float Value = 0;
  bool Hidden = false;
  std::string Icon;
};

enum class TimelineTurnType : int32_t { Attack, Cinematic, StatusEffect, HitReact };

struct CombatPlayMoveData {
  struct ExecutionData {
    CombatAbilityType AbilityType = CombatAbilityType::None;
    std::string ChoreographyId;
    bool AllowInstigatorTinting = false;
    std::string InstigatorId;
    std::string TargetId;
    int32_t Health = 0;
    int32_t MaxHealth = 0;
    std::vector<StatusEffectTimelineData> StatusEffectData;
    std::string EffectChoreographyId;
    std::string TextChoreographyId;
    AbilityExecutionResultType Result = AbilityExecutionResultType::Hit;
  };

  TimelineTurnType TurnType = TimelineTurnType::Attack;
  std::string CharacterId;
  std::vector<ExecutionData> Executions;
};
