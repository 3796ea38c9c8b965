#include "game/teams/BondPopupHub.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/MoveIcon.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<BondPopupHub> registered;

using namespace TeamScreens;

void BondPopupHub::Describe(Type<BondPopupHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BondPopupHub, heroNode1, heroNode2, bondIcon, bondTitle, bondDescription, leftButton,
              rightButton, rankRequirementWarning, tabButtons, tabSelectedIcons);
  type.Operation("OnLeftClicked", &BondPopupHub::OnLeftClicked);
  type.Operation("OnRightClicked", &BondPopupHub::OnRightClicked);
}

void BondPopupHub::Show(int32_t superteamIndex, int32_t bondIndex) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=BondPopup&uirollback=safe&uiflags=Overlay&uitransition=None&uilayer=DefaultPopupLayer&"
      "superteamIndex=" +
      std::to_string(superteamIndex) + "&bondIndex=" + std::to_string(bondIndex));
}

void BondPopupHub::OnEnter(const Json::Value& query) {
  _pairs = App().GetBondManager().GetPairs(SlotsOf(
      App().GetHeroLibraryUIController().CurrentProfileInspecting(), query["superteamIndex"].AsInt()));
  SetupTabButtons();
  ShowBond(query["bondIndex"].AsInt());
}

void BondPopupHub::SetupTabButtons() {
  for (int32_t i = 0; i < std::ssize(tabButtons); ++i) {
    SetShown(tabButtons[i], i < std::ssize(_pairs));
    if (i >= std::ssize(_pairs)) continue;
    tabButtons[i]->onClick.Set({this, [this, i] { ShowBond(i); }});
    const std::optional<Bond>& bond = _pairs.at(i).bond;
    tabButtons[i]->Owner().GetInTree<MoveIcon>()->Show(IconOf(bond), bond && bond->IsActive);
  }
}

void BondPopupHub::ShowBond(int32_t bondIndex) {
  if (bondIndex == _bondIndex || bondIndex < 0 || bondIndex >= std::ssize(_pairs)) return;
  _bondIndex = bondIndex;
  leftButton->SetActive(bondIndex > 0);
  rightButton->SetActive(bondIndex + 1 < std::ssize(_pairs));
  for (int32_t i = 0; i < std::ssize(tabSelectedIcons); ++i) tabSelectedIcons[i]->SetActive(i == bondIndex);

  const auto& [first, second, bond] = _pairs[bondIndex];
  const BondManager& bonds = App().GetBondManager();
  const auto isAsleep = [&](const BondManager::Character& hero) {
    return !bond || (hero && !bonds.HasRankForBonds(*hero));
  };
  PopulateHeroNode(first, *heroNode1, isAsleep(first));
  PopulateHeroNode(second, *heroNode2, isAsleep(second));
  rankRequirementWarning->SetActive(bond && !bond->IsActive);
  rankRequirementWarning->Get<Label>()->SetText(
      T("teams_bond_needs_rank", {{"rank", std::to_string(bonds.MinimumRank())}}));
  bondIcon->Show(IconOf(bond), bond && bond->IsActive);
  bondTitle->SetText(bond ? T(bond->BondInfo.Move->Name) : T("tf_superteam_no_bond_bonus_title"));
  bondDescription->SetText(bond ? T(bond->BondInfo.Move->Description) : T("tf_superteam_no_bond_bonus_desc"));
}

void BondPopupHub::PopulateHeroNode(const BondManager::Character& hero, Widget& node, bool inactive) {
  FrameworkHelpers::ClearChildrenUnderRootObject(node.Owner());
  if (hero) HeroPickerItemController::Place(Files::heroPrefab_125, node, *hero)->SetDesaturated(inactive);
}
