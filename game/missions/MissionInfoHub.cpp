#include "game/missions/MissionInfoHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<MissionInfoHub> registered;

void MissionInfoHub::Describe(Type<MissionInfoHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MissionInfoHub, TitleLabel, ObjectiveLabel, DescriptionLabel, RewardsGrid, goButton);
  type.Operation("OnClose", &MissionInfoHub::OnClose);
  type.Operation("OnGoClicked", &MissionInfoHub::OnGoClicked);
}

void MissionInfoHub::OnEnter(const std::string& id) {
  const auto design = App().GetProtoDB().GetPrototype<MissionPrototype>(id);
  const MissionManager::Mission mission = App().GetProfile().MissionManager().GetMissionByProtoID(id);
  if (!design || !mission) throw std::invalid_argument("The player has no mission " + id);

  const auto [current, total] = mission->GetTotalGoalProgress(App().GetProtoDB());
  TitleLabel->SetText(T(design->Name));
  DescriptionLabel->SetText(design->LongDescription.empty() ? "" : T(design->LongDescription));
  ObjectiveLabel->SetText(T(design->Description) + "[00FF00] (" + std::to_string(current) + "/" +
                          std::to_string(total) + ")");
  _actionURL = design->ActionURL;
  goButton->SetActive(!_actionURL.empty() && current < total);
  ShowRewards(id);
}

void MissionInfoHub::ShowRewards(const std::string& missionProtoID) {
  for (const Reward& reward : App().GetMissionsController().GetRewardsForMission(missionProtoID)) {
    const Ref<Object> place = Object::Create("Reward_" + reward.ID, &RewardsGrid->Owner());
    place->ResetLocalPlace();
    const Ref<Widget> container = &place->Add<Widget>();
    Helpers::CreateItemUIElementForReward(App(), reward, container, container,
                                          Helpers::ElementFragmentSize::_95, false, true);
  }
  RewardsGrid->Reposition();
}

void MissionInfoHub::OnBack() {
  App().GetUIManager().Leave(UIKey, nullptr);
}

// Closes this screen first, so that the way back leads to the list.
void MissionInfoHub::OnGoClicked() {
  if (_actionURL.empty()) return;
  OnBack();
  App().GetURLHandler().HandleURL(std::exchange(_actionURL, ""));
}
