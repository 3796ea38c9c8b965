#include "game/profile/MoveUpgrade.h"

#include "game/combat/rules/MoveModel.h"
#include "game/profile/Profile.h"

void MoveUpgradeCost::Describe(Type<MoveUpgradeCost>& type) {
  JSON_FIELDS(MoveUpgradeCost, Id, Amount);
}

void MoveUpgrade::Describe(Type<MoveUpgrade>& type) {
  JSON_FIELDS(MoveUpgrade, MoveName, MoveDescription, UpgradeDescription, LevelReq, GearReq, RankReq,
              AscendedPointsCost, CurrencyCosts, MaterialCosts);
}

Json::Value MoveUpgrade::ToJson() const {
  const Json::Value step = Json::TypeInfo::Of<MoveUpgrade>().Write(this);
  if (CurrencyCosts.empty()) step.Remove("CurrencyCosts");
  if (MaterialCosts.empty()) step.Remove("MaterialCosts");
  return step;
}

std::vector<Currency> MoveUpgrade::Price() const {
  std::vector<Currency> price;
  for (const MoveUpgradeCost& cost : CurrencyCosts) price.push_back({cost.Id, cost.Amount});
  return price;
}

bool MoveUpgrade::CanPerformMoveUpgrade(const CharacterInstance& character, const MoveModel& move,
                                        bool isAscension, Profile& profile) {
  size_t reached = 0;
  const auto info =
      std::ranges::find(character.MoveUpgrades(), move.Id, &CharacterInstance::MoveUpgradeInfo::MoveId);
  if (info != character.MoveUpgrades().end())
    reached = isAscension ? info->AscensionLevel : info->CommonLevel;

  const std::vector<MoveUpgrade>& steps = isAscension ? move.AscensionUpgrades : move.CommonUpgrades;
  if (reached >= steps.size()) return false;
  const MoveUpgrade& step = steps[reached];
  return character.Level() >= step.LevelReq && character.Rank() >= step.RankReq &&
         character.GearLevel() >= step.GearReq && profile.CanAfford(step.Price()) &&
         profile.InventoryManager().CanFulfillMoveUpgradeRecipe(step.MaterialCosts);
}
