#include "game/teams/panels/VersusBondsInfoHub.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/MoveIcon.h"

static const Json::Registered<VersusBondTemplate> registeredRow;
static const Json::Registered<VersusBondsInfoHub> registered;

using namespace TeamScreens;

void VersusBondTemplate::Describe(Type<VersusBondTemplate>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusBondTemplate, icon1, icon2, bondIcon, bondTitle, bondDescription);
}

void VersusBondTemplate::Show(const BondManager::Pair& pair) {
  const BondManager& bonds = App().GetBondManager();
  const bool isWhole = pair.first && pair.second, isActive = pair.bond && pair.bond->IsActive;
  for (const auto& [place, hero] : {std::pair(icon1, pair.first), std::pair(icon2, pair.second)}) {
    FrameworkHelpers::ClearChildrenUnderRootObject(place->Owner());
    if (!isWhole) continue;
    HeroPickerItemController::Place(Files::heroPrefab_70, *place, *hero)
        ->SetDesaturated(!pair.bond || !bonds.HasRankForBonds(*hero));
  }
  bondIcon->Show(IconOf(pair.bond), true);

  if (isActive)
    return Write(T(pair.bond->BondInfo.Move->Name), T(pair.bond->BondInfo.Move->Description), true);
  if (pair.bond)
    return Write(T("teams_bond_asleep"),
                 T("teams_bond_rank", {{"rank", std::to_string(bonds.MinimumRank())}}), false);
  if (isWhole) return Write(T("teams_bond_none"), T("teams_bond_none_text"), false);
  Write(T("teams_bond_empty"), T("teams_bond_empty_text"), false);
}

void VersusBondTemplate::Write(const std::string& title, const std::string& description, bool counts) {
  for (const auto& [label, text] : {std::pair(bondTitle, title), std::pair(bondDescription, description)}) {
    label->SetText(text);
    label->SetAlpha(counts ? 1 : 0.55f);
  }
}

void VersusBondsInfoHub::Describe(Type<VersusBondsInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusBondsInfoHub, templateList);
}

bool VersusBondsInfoHub::UpdateBonds(const BondManager::Team& team) {
  const std::vector<BondManager::Pair> pairs = App().GetBondManager().GetPairs(team);
  for (size_t i = 0; i < templateList.size(); ++i) {
    SetShown(templateList[i], i < pairs.size());
    if (i < pairs.size()) templateList[i]->Show(pairs[i]);
  }
  return std::ranges::any_of(pairs, [](const auto& pair) { return pair.bond && pair.bond->IsActive; });
}
