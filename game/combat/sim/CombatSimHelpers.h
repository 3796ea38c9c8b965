#pragma once

#include "game/cellar/HeroStat.h"
#include "game/cellar/RuleEnums.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class CharacterModifier;
class Lifecycle;
class MoveInstance;

// One status effect and who bears it: an applied modifier or an applied move, the other one is null.
struct CombatantModifierPair {
  CombatantInstance* combatantInstance;
  std::shared_ptr<CharacterModifier> characterModifier;
  std::shared_ptr<MoveInstance> moveInstance;

  void TakeOff() const;
};

using CombatantModifierPairs = std::vector<CombatantModifierPair>;

// What abilities and requirements ask about the combatants of the running battle. Chance comes from the
// battle's generator. Lists are added to.
class CombatSimHelpers {
 public:
  // Whom an ability reaches.
  static void GetTargetsFromExecInfo(const MoveExecutionInfo& execInfo, AbilityTargetType targetType,
                                     CombatantList& targets);
  static void FindFirstTargetWhoPerformedAMove(const MoveExecutionInfo& execInfo, CombatantList& targets);
  static void FindCastersTarget(const MoveExecutionInfo& execInfo, CombatantList& targets);
  static void FindTargetsWhoAffectedActor(const MoveExecutionInfo& execInfo, std::string_view abilityType,
                                          AbilityExecutionResultType result, CombatantList& targets);
  static bool AttackerAffectedTarget(std::string_view attackerId, std::string_view targetId,
                                     const MoveHistory& move, std::string_view abilityType,
                                     AbilityExecutionResultType result);
  // Whose death ends an effect; null if nobody's does.
  static CombatantInstance* GetLifecycleOwner(const Lifecycle& lifecycle, CombatantInstance* caster,
                                              CombatantInstance* target);

  // Who of the living bears most of these effects; by chance among equals, also if nobody has any.
  static CombatantInstance* GetCombatantWithMostModifiers(const CombatantList& combatants,
                                                          StatusEffectTagOptions tag, bool forRemoval);
  static CombatantInstance* GetCombatantWithMostMoves(const CombatantList& combatants,
                                                      std::string_view moveId, bool forRemoval);

  // Which status effects of the living an ability may take, copy or change.
  struct EffectFilter {
    StatusEffectTagOptions tag = StatusEffectTagOptions::All;
    ModifierKindOptions kind = ModifierKindOptions::All;
    std::string_view modifierType;  // every type if empty
    HeroStat stat = HeroStat::Any;  // for a "StatModifier"
    bool forRemoval = false;
    bool forCopy = false;
  };
  // At most `amount` of each combatant, or of all together; then chance decides which ones stay.
  static void GetModifiersFromCombatants(const CombatantList& combatants, const EffectFilter& filter,
                                         int32_t amount, bool perCharacter, CombatantModifierPairs& pairs);
  static void GetCombatantsWithModsAndMoves(const CombatantList& combatants, const EffectFilter& filter,
                                            CombatantModifierPairs& pairs);
  // The applied moves of that id, or, with an empty one, those that show an icon and have the tag.
  static void GetMovesFromCombatants(const CombatantList& combatants, std::string_view moveId,
                                     StatusEffectTagOptions tag, int32_t amount, bool perCharacter,
                                     bool forRemoval, CombatantModifierPairs& pairs);
};
