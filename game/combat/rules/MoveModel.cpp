#include "game/combat/rules/MoveModel.h"

#include "game/combat/rules/CombatantRequirements.h"
#include "game/combat/rules/MoveRequirements.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/data/records/Currency.h"

void MoveModel::Describe(Type<MoveModel>& type) {
  type.Base<StatusEffectRecord>();
  JSON_FIELDS(MoveModel, Id, Synergy, AbilityType, ExecutionType, InstigatorType, StatusEffectTag,
              PassiveType, Cooldown, InitialCooldown, AIAbilityId, AbilityOrder, ChoreographyId,
              ShowInAbilitySelectList, Abilities, Modifiers, Requirements, CommonUpgrades, AscensionUpgrades);
  type.Field("Pre-DeathAbility", &MoveModel::IsPreDeathMove);
  type.Field("Lifecycle", &MoveModel::LifeCycle);
}

std::shared_ptr<const MoveModel> MoveModel::Load(const Json::Value& record,
                                                 const StatusEffectDetailsData* details) {
  const auto move = std::make_shared<MoveModel>();
  RuleReading reading(details);
  Json::FieldOf<MoveModel>::Read(*move, record, reading);
  move->ForgetWrongValues(record);
  const CombatAbility* first = move->FirstAbility();
  if (details && first) move->TakeMissingFrom(*details, first->Type, first->GetSubType(), first->GetValue());
  return move;
}

std::vector<std::string> MoveModel::GetAbilityTypes() const {
  std::vector<std::string> types;
  for (const auto& ability : Abilities) ability->GetAbilityTypes(types);
  return types;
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

// A hero's level may be higher than the data of this version goes. Then the last upgrade counts.
static const MoveUpgrade* UpgradeAt(const std::vector<MoveUpgrade>& upgrades, int32_t level) {
  if (level < 1 || upgrades.empty()) return nullptr;
  return &upgrades[std::min<size_t>(level, upgrades.size()) - 1];
}

const std::string& MoveModel::GetName(int32_t commonLevel) const {
  const MoveUpgrade* common = UpgradeAt(CommonUpgrades, commonLevel);
  return common ? common->MoveName : Name;
}

std::string MoveModel::GetDescription(int32_t commonLevel, int32_t ascensionLevel) const {
  const MoveUpgrade* common = UpgradeAt(CommonUpgrades, commonLevel);
  const MoveUpgrade* ascension = UpgradeAt(AscensionUpgrades, ascensionLevel);
  std::string text = common ? common->MoveDescription : Description;
  if (ascension) text += "\n" + ascension->MoveDescription;
  return text;
}

int32_t MoveModel::GetCooldown(int32_t commonLevel, int32_t ascensionLevel) const {
  const auto isReached = [&](const auto& requirement) {
    const auto* step = dynamic_cast<const MoveUpgradeRequirement*>(requirement.get());
    return step && step->IsMetBy(commonLevel, ascensionLevel);
  };
  int32_t cooldown = Cooldown;
  for (const auto& modifier : Modifiers) {
    const auto* change = dynamic_cast<const MaxCooldownModifier*>(modifier.get());
    if (change && std::ranges::all_of(modifier->Requirements, isReached))
      cooldown += Signed(change->AdjustmentValue, change->AdjustmentAction);
  }
  return cooldown;
}

// --- validation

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
