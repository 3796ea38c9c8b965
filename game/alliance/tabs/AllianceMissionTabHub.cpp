#include "game/alliance/tabs/AllianceMissionTabHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/AllianceMissionController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/hub/SkyholmDoor.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<AllianceMissionTabHub> registered;
static const Json::Registered<AllianceGoalPanel> registeredGoal;
static const Json::Registered<AllianceMissionContributorItemHub> registeredContributor;

using namespace AllianceScreens;

namespace {

AllianceMissionController& Missions() {
  return App().GetAllianceMissionController();
}

void ShowReward(Widget& place, Label& amount, const std::vector<Reward>& rewards) {
  FrameworkHelpers::ClearChildrenUnderRootObject(place.Owner());
  amount.SetText("");
  if (rewards.empty()) return;
  const Reward& first = rewards.front();
  Helpers::CreateItemUIElementForReward(App(), first, &place, &place, Helpers::ElementFragmentSize::_52,
                                        false, false, ItemRewardIconHub::DecoratorDisplayMask::NONE);
  amount.SetText("x" + Helpers::GetNumberWithAbbreviation(first.Amount));
}

// Where the battles of each kind of mission are, and what the player reads if that place is locked.
struct Way {
  AllianceMissionBattleType battles;
  const char *door, *room, *lockedTitle, *lockedText;
};
constexpr Way ways[] = {
    {AllianceMissionBattleType::PvE, "campaign", "", "", ""},
    {AllianceMissionBattleType::LiveEvent, "events", "LiveEventsRoom",
     "tf_alliance_mission_unlock_liveevents_title", "tf_alliance_mission_unlock_liveevents_desc"},
    {AllianceMissionBattleType::PvP, "tournaments", "MapTerminalRoom", "tf_alliance_mission_unlock_pvp_title",
     "tf_alliance_mission_unlock_pvp_desc"},
    {AllianceMissionBattleType::None, "tournaments", "MapTerminalRoom",
     "tf_alliance_mission_unlock_pvp_title", "tf_alliance_mission_unlock_pvp_desc"}};

}  // namespace

// --- goals

void AllianceGoalPanel::Describe(Type<AllianceGoalPanel>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceGoalPanel, title, completeLabel, rewardLabel, barLabel, amountLabel, progressBar,
              foreground, reward, collectButton);
}

void AllianceGoalPanel::ShowGoal(const AllianceMissionGoalInfo& goal) {
  const bool isMine = goal.GoalType == AllianceMissionGoalType::Individual;
  title->SetText(T(isMine ? goal.IsComplete ? "tf_complete_individual_type_label" : "tf_individual_type_label"
                   : goal.IsComplete ? "tf_complete_collective_type_label"
                                     : "tf_collective_type_label"));
  SetShown(completeLabel, goal.IsComplete);
  completeLabel->SetText(T(isMine ? "tf_evergreen_personal_desc" : "tf_evergreen_alliance_desc"));
  SetShown(progressBar, !goal.IsComplete);
  const float target = static_cast<float>(std::max(goal.TargetCount, 1));
  progressBar->SetValue(static_cast<float>(goal.ProgressCount) / target);
  barLabel->SetText(std::to_string(goal.ProgressCount) + "/" + std::to_string(goal.TargetCount));
  foreground->SetSpriteName(goal.IsReached() ? "fillbar_fill_missions_001" : "fillbar_progress");
  ShowReward(goal);
}

void AllianceGoalPanel::ShowReward(const AllianceMissionGoalInfo& goal) {
  const bool isMine = goal.GoalType == AllianceMissionGoalType::Individual;
  const bool canCollect = isMine && goal.IsReached();
  if (collectButton) collectButton->SetActive(canCollect);
  SetShown(reward, !goal.IsComplete && !canCollect);
  SetShown(amountLabel, !goal.IsComplete && !canCollect);
  SetShown(rewardLabel, !goal.IsComplete && !canCollect && !goal.Rewards.empty());
  rewardLabel->SetText(T(isMine ? "tf_rewards" : "tf_alliance_rewards_sent_via_inbox"));
  ::ShowReward(*reward, *amountLabel, goal.Rewards);
}

// --- contributors

void AllianceMissionContributorItemHub::Describe(Type<AllianceMissionContributorItemHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceMissionContributorItemHub, rankLabel, nameLabel, playerLevelLabel, rewardAmountLabel,
              bg, leaderPosition, rewardPosition);
  type.Operation("InspectPlayer", &AllianceMissionContributorItemHub::InspectPlayer);
}

void AllianceMissionContributorItemHub::Setup(const AllianceContributorEntry& contributor,
                                              const std::vector<Reward>& rewards) {
  constexpr int32_t topRanks = 3;
  _userId = contributor.UserId;
  nameLabel->SetText(contributor.Username);
  playerLevelLabel->SetText(
      T("tf_alliance_contributor_score", {{"score", Culture::Format(contributor.CompletedActions)}}));
  rankLabel->SetText(std::to_string(contributor.Rank));
  if (contributor.Rank <= topRanks) {
    bg->SetSpriteName("alliance_mission_topContributor");
    if (const auto color = App().GetColorManager().GetColorByName("top_rank")) {
      rankLabel->SetTint({1, 1, 1, 1});
      rankLabel->SetGradient(true);
      rankLabel->SetGradientColors(color->MainColor, color->Gradient ? color->SubColor : color->MainColor);
    }
  }
  ShowReward(*rewardPosition, *rewardAmountLabel, rewards);
  if (contributor.Leader)
    HeroPickerItemController::Place(Files::heroPrefab_70, *leaderPosition, *contributor.Leader);
}

void AllianceMissionContributorItemHub::InspectPlayer() {
  Inspect(*this, _userId, nameLabel->Text(), "alliance_mission_contributor_inspect");
}

// --- the tab

void AllianceMissionTabHub::Describe(Type<AllianceMissionTabHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceMissionTabHub, mission, noMission, heroTemplate, timeRemainingLabel,
              currentMissionTitleLabel, currentMissionDescLabel, characterRequiredLabel,
              nextMissionTitleLabel, nextMissionDescLabel, scaledRewardsInfo,
              currentMissionRequiredCharactersGrid, nextMissionRequiredCharactersGrid, contributorGrid,
              contributorScrollView, collectiveGoal, individualGoal);
  type.Operation("OnMissionButtonClick", &AllianceMissionTabHub::OnMissionButtonClick);
  type.Operation("OnButtonClick", &AllianceMissionTabHub::OnButtonClick);
}

void AllianceMissionTabHub::Setup(const Json::Value&) {
  mission->SetActive(false);
  noMission->SetActive(false);
  SetShown(scaledRewardsInfo, false);
  using News = AllianceMissionController;
  EventManager& events = App().GetEventManager();
  _heard.On(events, News::AllianceMissionTimerEventName, {this, &AllianceMissionTabHub::UpdateTimeLeft});
  _heard.On(events, News::AllianceMissionsRefreshName, {this, &AllianceMissionTabHub::InitMissions});
  _heard.On(events, News::AllianceContributorsRefreshName, {this, &AllianceMissionTabHub::InitContributors});
  _heard.On(events, News::AllianceMissionCollectedName, {this, &AllianceMissionTabHub::OnMissionCollect});
  _heard.On(events, News::AllianceMissionCollectFailedName, {this, [this] { _requestingCollect = false; }});
  Missions().RequestAllianceMissionInfo(true);
  Missions().RequestAllianceMissionContributorInfo(true);
  UpdateTimeLeft(Missions().GetMissionTimeLeft());
}

void AllianceMissionTabHub::UpdateTimeLeft(int64_t seconds) {
  const auto& info = Missions().GetCurrentAllianceMissionInfo();
  if (seconds <= 0 || !info) return timeRemainingLabel->SetText("");
  const std::string time = Helpers::PrettyPrintTimeString(seconds, true, true, true, true);
  timeRemainingLabel->SetText(
      T(info->HasCurrentMission() ? "tf_map_frame_liveevent_time" : "tf_time_til_next_alliance_mission",
        {{"time", time}}));
}

void AllianceMissionTabHub::InitMissions() {
  const AllianceMissionInfo& info = Missions().GetCurrentAllianceMissionInfo().value();
  UpdateTimeLeft(Missions().GetMissionTimeLeft());
  mission->SetActive(info.HasCurrentMission());
  noMission->SetActive(!info.HasCurrentMission());
  currentMissionTitleLabel->SetText(info.Name);
  currentMissionDescLabel->SetText(info.Desc);
  if (info.CollectiveGoal) collectiveGoal->ShowGoal(*info.CollectiveGoal);
  if (info.IndividualGoal) individualGoal->ShowGoal(*info.IndividualGoal);

  const AllianceMissionGoalInfo* worth = info.IndividualGoal ? &*info.IndividualGoal : nullptr;
  const bool hasPoints = worth && !worth->CharactersPoints.empty();
  const char* more = info.Type == AllianceMissionBattleType::PvE   ? "alliance_required_on_heroic_maps"
                     : info.Type == AllianceMissionBattleType::PvP ? "alliance_required_in_the_arena"
                                                                   : "tf_required_for_points";
  characterRequiredLabel->SetText(T(hasPoints ? more : "tf_required_characters"));
  LoadCharacterPortraits(*currentMissionRequiredCharactersGrid, info.RequiredCharacters,
                         hasPoints ? worth : nullptr);
  const AllianceMissionGoalInfo next = info.NextGoal.value_or(AllianceMissionGoalInfo());
  nextMissionTitleLabel->SetText(next.Name);
  nextMissionDescLabel->SetText(next.Desc);
  LoadCharacterPortraits(*nextMissionRequiredCharactersGrid, next.RequiredCharacters, nullptr);
  if (!info.HasSeenNewMission) Missions().RequestMarkSeenAllianceMission();
}

// The first hero gives the most points.
void AllianceMissionTabHub::LoadCharacterPortraits(Grid& grid, const std::vector<std::string>& heroes,
                                                   const AllianceMissionGoalInfo* goal) {
  FrameworkHelpers::ClearChildrenUnderRootObject(grid.Owner());
  for (size_t i = 0; i < heroes.size(); ++i) {
    const Ref<Object> place = Object::Copy(*heroTemplate, &grid.Owner());
    place->SetActive(true);
    place->ResetLocalPlace();
    const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId(heroes[i]);
    HeroPickerItemController::Place(Files::heroPrefab_70, *place->FindChild("Hero")->Get<Widget>(), *hero);
    const int32_t more = goal && i < goal->CharactersPoints.size() ? goal->CharactersPoints[i] : 0;
    place->FindChild("Points")->Get<Label>()->SetText(goal ? "+" + std::to_string(goal->Points + more) : "");
    place->FindChild("Featured")->SetActive(goal && i == 0);
  }
  grid.Reposition();
}

void AllianceMissionTabHub::InitContributors() {
  const AllianceContributorsInfo& info = Missions().GetAllianceContributorsInfo().value();
  FrameworkHelpers::ClearChildrenUnderRootObject(contributorGrid->Owner());
  for (size_t i = 0; i < info.Contributors.size(); ++i) {
    AddRow<AllianceMissionContributorItemHub>("AllianceContributorUI", contributorGrid)
        ->Setup(info.Contributors[i], i < info.Rewards.size() ? info.Rewards[i] : std::vector<Reward>());
  }
  SetShown(scaledRewardsInfo, info.RewardsAreScaled);
  contributorGrid->Reposition();
  contributorScrollView->ShowStart();
}

// --- buttons

void AllianceMissionTabHub::OnButtonClick() {
  if (!Missions().HasUnclaimedGoal() || std::exchange(_requestingCollect, true)) return;
  Missions().RequestCollectMissionRewards(Missions().GetCurrentAllianceMissionInfo()->IndividualGoal->Index);
}

void AllianceMissionTabHub::OnMissionCollect() {
  _requestingCollect = false;
  Missions().RequestAllianceMissionInfo(true);
  Missions().RequestAllianceMissionContributorInfo(true);
}

void AllianceMissionTabHub::OnMissionButtonClick() {
  const auto& info = Missions().GetCurrentAllianceMissionInfo();
  if (!info) return;
  const Way& way = *std::ranges::find(ways, info->Type, &Way::battles);
  if (*way.room && !App().GetProfile().ProfileData().IsRoomUnlocked(way.room)) {
    // If all victories count, those in the campaign do, too.
    if (info->Type == AllianceMissionBattleType::None) return SkyholmDoor::Open("campaign");
    return Notice(way.lockedTitle, T(way.lockedText), "");
  }
  SkyholmDoor::Open(way.door, {{"mode", "heroic"}});  // for places that have this choice
}
