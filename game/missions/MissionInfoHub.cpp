#include "game/missions/MissionInfoHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/HelpersIcons.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<MissionInfoHub> registered;

void MissionInfoHub::Describe(Type<MissionInfoHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MissionInfoHub, TitleLabel, ObjectiveLabel, DescriptionLabel, RewardsGrid, goButton);
  type.Operation("OnClose", &MissionInfoHub::OnClose);
  type.Operation("OnGoClicked", &MissionInfoHub::OnGoClicked);
}

void MissionInfoHub::OnEnter(const std::string& id) {
  const OstrelApp& app = *OstrelApp::Instance();
  const LocalizationManager& texts = app.GetLocalizationManager();
  const auto design = app.GetProtoDB().GetPrototype<MissionPrototype>(id);
  const MissionManager::Mission mission = app.GetProfile().MissionManager().GetMissionByProtoID(id);
  if (!design || !mission) throw std::invalid_argument("The player has no mission " + id);

  const auto [current, total] = mission->GetTotalGoalProgress(app.GetProtoDB());
  TitleLabel->SetText(texts.T(design->Name));
  DescriptionLabel->SetText(design->LongDescription.empty() ? "" : texts.T(design->LongDescription));
  ObjectiveLabel->SetText(texts.T(design->Description) + "[00FF00] (" + std::to_string(current) + "/" +
                          std::to_string(total) + ")");
  _actionURL = design->ActionURL;
  goButton->SetActive(!_actionURL.empty() && current < total);
  ShowRewards(id);
}

void MissionInfoHub::ShowRewards(const std::string& missionProtoID) {
  const OstrelApp& app = *OstrelApp::Instance();
  for (const Reward& reward : app.GetMissionsController().GetRewardsForMission(missionProtoID)) {
    const Ref<Object> place = Object::Create("Reward_" + reward.ID, &RewardsGrid->Owner());
    place->ResetLocalPlace();
    const Ref<Widget> container = &place->Add<Widget>();
    Helpers::CreateItemUIElementForReward(app, reward, container, container,
                                          Helpers::ElementFragmentSize::_95, false, true);
  }
  RewardsGrid->Reposition();
}

void MissionInfoHub::OnBack() {
  OstrelApp::Instance()->GetUIManager().Leave(UIKey, nullptr);
}

// The way back leads to the list, not to here.
void MissionInfoHub::OnGoClicked() {
  if (_actionURL.empty()) return;
  OnBack();
  OstrelApp::Instance()->GetURLHandler().HandleURL(std::exchange(_actionURL, ""));
}
