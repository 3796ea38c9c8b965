#pragma once

#include "game/cellar/HeroStat.h"
#include "game/cellar/RuleEnums.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class CharacterModifier;
class Lifecycle;
class MoveInstance;

// A status effect and its bearer. It is either a modifier or a move; the other pointer is null.
struct CombatantModifierPair {
  CombatantInstance* combatantInstance;
  std::shared_ptr<CharacterModifier> characterModifier;
  std::shared_ptr<MoveInstance> moveInstance;

  void TakeOff() const;
};

using CombatantModifierPairs = std::vector<CombatantModifierPair>;

// Answers questions of abilities and requirements about the combatants of the running battle. Random choices
// use the battle's random numbers. Results are added to the lists.
class CombatSimHelpers {
 public:
  // Finds the targets of an ability.
  static void GetTargetsFromExecInfo(const MoveExecutionInfo& execInfo, AbilityTargetType targetType,
                                     CombatantList& targets);
  static void FindFirstTargetWhoPerformedAMove(const MoveExecutionInfo& execInfo, CombatantList& targets);
  static void FindCastersTarget(const MoveExecutionInfo& execInfo, CombatantList& targets);
  static void FindTargetsWhoAffectedActor(const MoveExecutionInfo& execInfo, std::string_view abilityType,
                                          AbilityExecutionResultType result, CombatantList& targets);
  static bool AttackerAffectedTarget(std::string_view attackerId, std::string_view targetId,
                                     const MoveHistory& move, std::string_view abilityType,
                                     AbilityExecutionResultType result);
  // The combatant whose death ends an effect; null if there is none.
  static CombatantInstance* GetLifecycleOwner(const Lifecycle& lifecycle, CombatantInstance* caster,
                                              CombatantInstance* target);

  // The living combatant with the most of these effects. Picks a random one if several are equal, even at 0.
  static CombatantInstance* GetCombatantWithMostModifiers(const CombatantList& combatants,
                                                          StatusEffectTagOptions tag, bool forRemoval);
  static CombatantInstance* GetCombatantWithMostMoves(const CombatantList& combatants,
                                                      std::string_view moveId, bool forRemoval);

  // Which status effects of living combatants an ability may take, copy or change.
  struct EffectFilter {
    StatusEffectTagOptions tag = StatusEffectTagOptions::All;
    ModifierKindOptions kind = ModifierKindOptions::All;
    std::string_view modifierType;  // every type if empty
    HeroStat stat = HeroStat::Any;  // for a "StatModifier"
    bool forRemoval = false;
    bool forCopy = false;
  };
  // Finds at most `amount` effects per combatant, or for all together. If there are more, it picks at random.
  static void GetModifiersFromCombatants(const CombatantList& combatants, const EffectFilter& filter,
                                         int32_t amount, bool perCharacter, CombatantModifierPairs& pairs);
  static void GetCombatantsWithModsAndMoves(const CombatantList& combatants, const EffectFilter& filter,
                                            CombatantModifierPairs& pairs);
  // Finds the applied moves with this id. If the id is empty, those that show an icon and have the tag.
  static void GetMovesFromCombatants(const CombatantList& combatants, std::string_view moveId,
                                     StatusEffectTagOptions tag, int32_t amount, bool perCharacter,
                                     bool forRemoval, CombatantModifierPairs& pairs);
};
