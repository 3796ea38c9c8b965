#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/Lifecycle.h"
#include "game/profile/MoveUpgrade.h"

class AIAbilityPrototype;

// A move as the design data describes it: an action that a hero can choose, a passive move that reacts to
// events, or a status effect that acts by itself.
class MoveModel : public StatusEffectRecord {
 public:
  std::string Id;
  SynergyName Synergy;  // the characters with this synergy have the move
  AbilityMoveType AbilityType = AbilityMoveType::Basic;
  MoveExecutionType ExecutionType = MoveExecutionType::None;  // Selected: chosen by a controller
  MoveInstigatorType InstigatorType = MoveInstigatorType::Self;
  StatusEffectTagType StatusEffectTag = StatusEffectTagType::None;
  PassiveMoveType PassiveType = PassiveMoveType::None;
  AtLeast<0> Cooldown;
  AtLeast<0> InitialCooldown;
  ::Id<AIAbilityPrototype> AIAbilityId;
  int32_t AbilityOrder = 0;
  StagingId ChoreographyId;
  bool ShowInAbilitySelectList = false;
  bool IsPreDeathMove = false;  // runs while its owner is dying
  RuleList<CombatAbility> Abilities;
  RuleList<Modifier> Modifiers;
  RuleList<Requirement> Requirements;
  std::vector<MoveUpgrade> CommonUpgrades;
  std::vector<MoveUpgrade> AscensionUpgrades;
  std::shared_ptr<const Lifecycle> LifeCycle = std::make_shared<Lifecycle>();

  // `details` provides the icon and the name if they are missing.
  static std::shared_ptr<const MoveModel> Load(const Json::Value& record,
                                               const StatusEffectDetailsData* details);

  // Stands for the whole move; null if there is none.
  const CombatAbility* FirstAbility() const { return Abilities.empty() ? nullptr : Abilities.front().get(); }
  std::vector<std::string> GetAbilityTypes() const;
  bool IsPassive() const { return PassiveType != PassiveMoveType::None; }
  bool IsStandardMoveType() const {
    return AbilityType >= AbilityMoveType::Basic && AbilityType <= AbilityMoveType::Super;
  }
  bool IsLeaderMove() const;  // only for the leader of a team
  bool IsLockedByRank(int32_t rank) const;

  // What the player sees when the move has been upgraded to these levels.
  const std::string& GetName(int32_t commonLevel) const;
  std::string GetDescription(int32_t commonLevel, int32_t ascensionLevel) const;
  int32_t GetCooldown(int32_t commonLevel, int32_t ascensionLevel) const;
  // The same for the levels in a hero's list of upgrades.
  const std::string& GetName(const std::ranges::range auto& characterMoveUpgrades) const {
    return GetName(LevelsIn(characterMoveUpgrades).CommonLevel);
  }
  std::string GetDescription(const std::ranges::range auto& characterMoveUpgrades) const {
    const auto levels = LevelsIn(characterMoveUpgrades);
    return GetDescription(levels.CommonLevel, levels.AscensionLevel);
  }
  int32_t GetCooldown(const std::ranges::range auto& characterMoveUpgrades) const {
    const auto levels = LevelsIn(characterMoveUpgrades);
    return GetCooldown(levels.CommonLevel, levels.AscensionLevel);
  }

  // What is wrong with the record, a line for each mistake.
  std::string Validate(bool validateChildren) const;
  bool IsValid(bool validateChildren) const { return Validate(validateChildren).empty(); }

  // The entry for this move in a hero's list of upgrades; level 0 if there is none.
  template <class Upgrades>
  typename Upgrades::value_type LevelsIn(const Upgrades& upgrades) const {
    const auto own = std::ranges::find(upgrades, Id, &Upgrades::value_type::MoveId);
    return own == upgrades.end() ? typename Upgrades::value_type() : *own;
  }

  static void Describe(Type<MoveModel>& type);
};
