#include "game/missions/MissionsItemHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<MissionsItemHub> registered;

std::string OwnOr(const std::string& own, const std::string& usual) {
  return own.empty() ? usual : own;
}

}  // namespace

void MissionsItemHub::Describe(Type<MissionsItemHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(MissionsItemHub, progressBar, progressBarThumb, progressLabel, progressForeground, title,
              description, actionButton, actionButtonSprite, actionButtonLabel);
  JSON_FIELDS(MissionsItemHub, infoButton, flavorTexture, cellBGLeft, rewardPositions, GoldButtonSpriteName,
              GoldButtonLabelColor);
  type.Operation("OnGetMoreInfo", &MissionsItemHub::OnGetMoreInfo);
}

bool MissionsItemHub::ComesBefore(const MissionsItemHub& other) const {
  if (_completed != other._completed) return other._completed;
  if (_tier != other._tier) return _tier > other._tier;
  const float progress = progressBar->Value(), others = other.progressBar->Value();
  return progress != others ? progress > others : _sortOrder < other._sortOrder;
}

void MissionsItemHub::Setup(OstrelApp& app, const std::string& missionProtoID, bool completedMission) {
  _missionProtoID = missionProtoID;
  _completed = completedMission;
  const auto design = app.GetProtoDB().GetPrototype<MissionPrototype>(missionProtoID);
  _tier = design->Tier;
  _sortOrder = design->SortOrder;
  title->SetText(T(design->Name));
  description->SetText(T(design->Description));
  if (!design->FlavorImage.empty()) flavorTexture->SetSpriteName(design->FlavorImage);
  ShowRewards();
  const MissionManager::Mission mission =
      app.GetProfile().MissionManager().GetMissionByProtoID(missionProtoID);
  completedMission || !mission ? ShowCompleted(*design) : ShowProgress(*design, *mission);
  if (missionProtoID == KnownIds::Current().storyMission)
    UIHighlight::On(actionButton->Owner(), "CollectButton");
}

void MissionsItemHub::ShowRewards() {
  const std::vector<Reward> rewards = App().GetMissionsController().GetRewardsForMission(_missionProtoID);
  for (size_t i = 0; i < std::min(rewards.size(), rewardPositions.size()); ++i) {
    Helpers::CreateItemUIElementForReward(App(), rewards[i], rewardPositions[i], rewardPositions[i],
                                          Helpers::ElementFragmentSize::_95, false, true,
                                          Helpers::DecoratorMask::ALL);
  }
}

void MissionsItemHub::ShowProgress(const MissionPrototype& design, const MissionInstance& mission) {
  const auto [current, total] = mission.GetTotalGoalProgress(App().GetProtoDB());
  progressBar->SetValue(total > 0 ? static_cast<float>(current) / static_cast<float>(total) : 1);
  progressLabel->SetText(std::to_string(std::min(current, total)) + "/" + std::to_string(total));
  if (progressBarThumb) progressBarThumb->SetActive(current > 0);
  current < total ? ShowInProgress(design) : ShowCollectable(design);
}

void MissionsItemHub::ShowInProgress(const MissionPrototype& design) {
  actionButtonLabel->SetText(T("tf_achievement_in_progress_label"));
  actionButtonSprite->SetSpriteName("button_generic");
  cellBGLeft->SetSpriteName(OwnOr(design.BorderImageOverride, "cell_mission"));
  if (!design.FillBarProgressOverride.empty())
    progressForeground->SetSpriteName(design.FillBarProgressOverride);
  actionButton->onClick.Set({this, &MissionsItemHub::OnGetMoreInfo});
}

void MissionsItemHub::ShowCollectable(const MissionPrototype& design) {
  actionButtonLabel->SetText(T("tf_achievement_collect_label"));
  actionButtonLabel->SetTint(GoldButtonLabelColor);
  actionButton->SetSpriteName(GoldButtonSpriteName);
  actionButton->Owner().Add<UIButtonSound>().ClickSound = UIButtonSound::Sound::CollectAchievement;
  cellBGLeft->SetSpriteName(OwnOr(design.BorderCompleteImageOverride, "cell_mission_complete"));
  actionButton->onClick.Set({this, &MissionsItemHub::OnCollect});
}

void MissionsItemHub::ShowCompleted(const MissionPrototype& design) {
  actionButtonLabel->SetText(T("tf_achievement_complete_label"));
  actionButtonSprite->SetSpriteName("button_generic");
  cellBGLeft->SetSpriteName(OwnOr(design.BorderCompleteImageOverride, "cell_mission_complete"));
  progressBar->SetValue(1);
  progressLabel->SetText("");
  if (progressBarThumb) progressBarThumb->SetActive(false);
  actionButton->isClickEnabled = infoButton->isClickEnabled = false;
  Color faint = infoButton->NormalColor();
  faint.a = 0.5f;
  infoButton->SetNormalColor(faint);  // also while the pointer is over it
  for (const Ref<Picture>& picture : Owner().GetAllInTree<Picture>(true)) picture->SetDesaturated(true);
}

// The button works only once. After the reply, the list is drawn again.
void MissionsItemHub::OnCollect() {
  actionButton->onClick.Set({});
  App().GetEventManager().QueueEvent(MissionsUC::MissionCollectEventName, _missionProtoID);
}

void MissionsItemHub::OnGetMoreInfo() {
  App().GetEventManager().QueueEvent(MissionsUC::MissionGetMoreInfoEventName, _missionProtoID);
}
