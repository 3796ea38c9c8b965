#include "game/teams/TeamSynergyPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "game/cellar/Files.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/profile/BondManager.h"
#include "game/teams/TeamScreens.h"
#include "game/teams/panels/VersusTeamSynergyInfoHub.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<TeamSynergyPopupHub> registered;

using namespace TeamScreens;

void TeamSynergyPopupHub::Describe(Type<TeamSynergyPopupHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(TeamSynergyPopupHub, heroGrid, heroNode, synergy);
}

void TeamSynergyPopupHub::Show(int32_t superteamIndex) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=TeamSynergyPopup&uirollback=safe&uiflags=Overlay&uitransition=None&"
      "uilayer=DefaultPopupLayer&superteamIndex=" +
      std::to_string(superteamIndex));
}

void TeamSynergyPopupHub::OnEnter(const Json::Value& query) {
  const Slots team =
      SlotsOf(App().GetHeroLibraryUIController().CurrentProfileInspecting(), query["superteamIndex"].AsInt());
  const std::optional<Bond> bond = App().GetBondManager().GetTeamBond(team);
  for (const auto& hero : HeroesIn(team)) {
    const Ref<Object> place = Object::Copy(heroNode->Owner(), &heroGrid->Owner());
    place->SetActive(true);
    HeroPickerItemController::Place(Files::heroPrefab_125, *place->Get<Widget>(), *hero)
        ->SetDesaturated(!bond);
  }
  heroGrid->Reposition();
  synergy->UpdateTeamSynergy(team, "tf_superteam_no_team_synergy_bonus_title",
                             "tf_superteam_no_team_synergy_bonus_desc");
}
