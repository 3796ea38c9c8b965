#pragma once

#include "game/cellar/Points.h"
#include "json/Enum.h"

// The values that appear in the records of moves, abilities, modifiers and requirements.

// A record may contain a number that the enum does not have.
template <Json::NamedEnum T>
std::string NameOrNumber(T value) {
  const std::string_view name = Json::NameOf(value);
  return name.empty() ? std::to_string(static_cast<int32_t>(value)) : std::string(name);
}

// The events of a battle to which moves and lifecycles react. Selected also marks the move that a controller
// chose, OnExecution the moment right after a move ran.
JSON_ENUM(MoveExecutionType, None, BeginBattle, Alive, BeginEncounter, BeginTurn, Selected, OnExecution,
          EndTurn, PreDeath, Death, Revive, EndEncounter, EndBattle);

// Who must have caused an event for a move or a lifecycle to react, seen from its owner.
JSON_ENUM(MoveInstigatorType, Self, Team, Teammate, EnemyTeam, All);

// The place of a move in a hero's kit.
JSON_ENUM(AbilityMoveType, Basic, Heavy, Super, Epic, Special1, Special2, Special3, Special4, Special5,
          Special6, Special7, Special8, Bleed, Mend, Count, All, Other = -1);

// The targets of an ability. The main target is the one that was chosen for the move.
JSON_ENUM(AbilityTargetType, None, TargetSelf,
          EnemySingle,    // the main target
          EnemyAttacker,  // the one who hit the actor before
          EnemyRandom, EnemyAOE,
          FriendlySingle,  // the main target
          FriendlyRandomIncludingSelf, FriendlyRandom, FriendlyAOE, FriendlyAOEExcludeSelf,
          FriendlyAOEExcludeMainTarget,
          Teammate,          // the main target, not the actor
          Caster,            // the one whose move started it all
          CasterTarget,      // the target of that move
          ParentAbilityHit,  // everybody whom the ability above this one hit
          Any, AnyExcludeSelf, All, AllExcludeSelf);

// How to apply a value to a base: as it is, or as a percentage of the base.
JSON_ENUM(StatScoringType, None, Flat, Percent);

// The sign of a change.
JSON_ENUM(AdjustmentActionType, None, Addition, Subtraction = -1);

inline int32_t Signed(int32_t value, AdjustmentActionType action) {
  return LimitPoints(int64_t{value} * static_cast<int32_t>(action));
}

JSON_ENUM(ConditionalOperationType, None, Equal, Higher, Lower, HigherOrEqual, LowerOrEqual, NotEqual);

JSON_ENUM(TargetStatusType, Alive, Dead, Both);

JSON_ENUM(StatusEffectTagType, Buff, Debuff, None);
JSON_ENUM(StatusEffectTagOptions, Buff, Debuff, None, BuffDebuff, All);

inline bool Matches(StatusEffectTagOptions wanted, StatusEffectTagType tag) {
  if (wanted == StatusEffectTagOptions::All) return true;
  if (wanted == StatusEffectTagOptions::BuffDebuff) return tag != StatusEffectTagType::None;
  return static_cast<int32_t>(wanted) == static_cast<int32_t>(tag);
}

// Which status effects an ability looks at: modifiers, applied moves or both.
JSON_ENUM(ModifierKindOptions, All, Modifier, Move);

JSON_ENUM(PassiveMoveType, None, Self, Team, Enemy, All);

// The outcome of an ability on one target.
JSON_ENUM(AbilityExecutionResultType, Hit, CriticalHit, Miss, NoTargets, PositiveImmune, NegativeImmune);
