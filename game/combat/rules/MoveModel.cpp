#include "game/combat/rules/MoveModel.h"

#include "game/combat/rules/CombatantRequirements.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/profile/Currency.h"

void MoveModel::Describe(Type<MoveModel>& type) {
  JSON_FIELDS(MoveModel, Id, Synergy, AbilityType, ExecutionType, InstigatorType, StatusEffectTag,
              CanNotBeRemoved, CanBeCopied, PassiveType, DisplayStatusEffectIcon, Cooldown, InitialCooldown,
              AIAbilityId, AbilityOrder, ChoreographyId, ShowInAbilitySelectList, Icon, Name, Description,
              VisibilityOrder, Abilities, Modifiers, Requirements, CommonUpgrades, AscensionUpgrades);
  type.Field("Pre-DeathAbility", &MoveModel::IsPreDeathMove);
  type.Field("Lifecycle", &MoveModel::LifeCycle);
}

bool MoveModel::IsLeaderMove() const {
  return std::ranges::any_of(Requirements, [](const auto& requirement) {
    const auto* role = dynamic_cast<const RoleRequirement*>(requirement.get());
    return role && role->Role == SuperteamInstance::SuperteamMemberRole::TeamLeader;
  });
}

bool MoveModel::IsLockedByRank(int32_t rank) const {
  return std::ranges::any_of(Requirements, [rank](const auto& requirement) {
    const auto* needed = dynamic_cast<const RankRequirement*>(requirement.get());
    return needed && !needed->IsMetBy(rank);
  });
}

const std::string& MoveModel::GetName(int32_t commonLevel) const {
  return commonLevel > 0 ? CommonUpgrades.at(static_cast<size_t>(commonLevel) - 1).MoveName : Name;
}

std::string MoveModel::GetDescription(int32_t commonLevel, int32_t ascensionLevel) const {
  std::string text =
      commonLevel > 0 ? CommonUpgrades.at(static_cast<size_t>(commonLevel) - 1).MoveDescription : Description;
  if (ascensionLevel > 0) {
    text += "\n" + AscensionUpgrades.at(static_cast<size_t>(ascensionLevel) - 1).MoveDescription;
  }
  return text;
}

// --- mistakes

static void ValidateCosts(std::string& mistakes, const std::vector<MoveUpgradeCost>& costs,
                          const std::string& upgrade, bool isCurrency) {
  const std::string kind = isCurrency ? " Currency Cost " : " Material Cost ";
  for (size_t i = 0; i < costs.size(); ++i) {
    const std::string place = upgrade + kind + std::to_string(i + 1) + ".\n";
    const std::vector<std::string>& currencies = Currency::AllCurrencies();
    if (costs[i].Id.empty()) {
      mistakes += "• The Id field cannot be empty in " + place;
    } else if (isCurrency && std::ranges::find(currencies, costs[i].Id) == currencies.end()) {
      mistakes += "• The Id specified is not a valid currency in " + place;
    }
    if (costs[i].Amount <= 0) mistakes += "• The Amount field must be greater than zero in " + place;
  }
}

static void ValidateUpgrades(std::string& mistakes, const std::vector<MoveUpgrade>& upgrades,
                             const std::string& track) {
  for (size_t i = 0; i < upgrades.size(); ++i) {
    const MoveUpgrade& upgrade = upgrades[i];
    const std::string place = track + std::to_string(i + 1) + ".";
    const auto complainIf = [&](bool isWrong, const char* complaint) {
      if (isWrong) mistakes += "• The " + std::string(complaint) + " in " + place + "\n";
    };
    complainIf(upgrade.MoveName.empty(), "Move Name field cannot be empty");
    complainIf(upgrade.MoveDescription.empty(), "Move Description field cannot be empty");
    complainIf(upgrade.UpgradeDescription.empty(), "Upgrade Description field cannot be empty");
    complainIf(upgrade.LevelReq < 0, "Level Req field must be greater or equal than zero");
    complainIf(upgrade.GearReq < 0, "Gear Req field must be greater or equal than zero");
    complainIf(upgrade.RankReq < 0, "Rank Req field must be greater or equal than zero");
    complainIf(upgrade.AscendedPointsCost < 0,
               "Ascended Points Cost field must be greater or equal than zero");
    ValidateCosts(mistakes, upgrade.CurrencyCosts, place, true);
    ValidateCosts(mistakes, upgrade.MaterialCosts, place, false);
  }
}

std::string MoveModel::Validate(bool validateChildren) const {
  std::string mistakes;
  if (validateChildren) {
    const auto isInvalid = [](const auto& child) { return !child->IsValid(true); };
    if (std::ranges::any_of(Requirements, isInvalid)) mistakes += "• A child Requirement is not valid.\n";
    if (std::ranges::any_of(Modifiers, isInvalid)) mistakes += "• A child Modifier is not valid.\n";
    if (std::ranges::any_of(
            Abilities, [&](const auto& child) { return !child->Validate(true, IsPreDeathMove).empty(); })) {
      mistakes += "• A child Ability is not valid.\n";
    }
    if (!LifeCycle->IsValid()) mistakes += "• The Lifecycle component is not valid.\n";
  }
  if (Id.empty()) mistakes += "• The Move Id field cannot be empty.\n";
  if (Name.empty()) mistakes += "• The Move Name field cannot be empty.\n";
  if (Description.empty()) mistakes += "• The Move Description field cannot be empty.\n";
  ValidateUpgrades(mistakes, CommonUpgrades, "Common Upgrade ");
  ValidateUpgrades(mistakes, AscensionUpgrades, "Ascension Upgrade ");
  return mistakes;
}
