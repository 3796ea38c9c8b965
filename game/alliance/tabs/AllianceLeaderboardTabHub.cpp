#include "game/alliance/tabs/AllianceLeaderboardTabHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/AllianceMissionController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<AllianceLeaderboardTabHub> registered;
static const Json::Registered<AllianceMissionLeaderBEntryHub> registeredLeader;
static const Json::Registered<AllianceLeaderboardRewardHub> registeredReward;

using namespace AllianceScreens;
using Ranks = AllianceMissionController;

// --- rows

void AllianceMissionLeaderBEntryHub::Describe(Type<AllianceMissionLeaderBEntryHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceMissionLeaderBEntryHub, AllianceName, AllianceIndex, AlliancePoints, AllianceEmblem,
              AllianceBg);
}

void AllianceMissionLeaderBEntryHub::Setup(const AllianceLeaderboardData& data) {
  AllianceName->SetText(data.AllianceName);
  AllianceIndex->SetText(std::to_string(data.AllianceRank));
  AlliancePoints->SetText(
      T("tf_alliance_mission_leaderboard_points", {{"pts", Culture::Format(data.LeaderboardPoints)}}));
  Helpers::CreateEmblemUIElement(*AllianceEmblem, data.AllianceEmblem);
  AllianceBg->SetSpriteName(data.IsYourAlliance ? "alliance_row_container_selected"
                                                : "alliance_row_container");
}

void AllianceLeaderboardRewardHub::Describe(Type<AllianceLeaderboardRewardHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceLeaderboardRewardHub, Title, Amount0, Amount1, Icon0, Icon1);
}

void AllianceLeaderboardRewardHub::Setup(const AllianceLeaderboardRewardsData& tier) {
  Title->SetText(T(tier.Title));
  const std::pair<Ref<Widget>, Ref<Label>> places[] = {{Icon0, Amount0}, {Icon1, Amount1}};
  for (size_t i = 0; i < std::size(places); ++i) {
    const auto& [icon, amount] = places[i];
    const bool isThere = i < tier.Rewards.size();
    amount->SetText(isThere ? "x" + FrameworkUIHelpers::LocalizePrice(App().GetLocalizationManager(),
                                                                      tier.Rewards[i].Amount)
                            : "");
    if (!isThere) continue;
    Helpers::CreateItemUIElementForReward(App(), tier.Rewards[i], icon, icon,
                                          Helpers::ElementFragmentSize::_52, false, false,
                                          ItemRewardIconHub::DecoratorDisplayMask::LEVEL);
  }
}

// --- the tab

void AllianceLeaderboardTabHub::Describe(Type<AllianceLeaderboardTabHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceLeaderboardTabHub, scrollView, rewardScrollView, elementGrid, rewardElementGrid,
              YourRank, CoolDownTimer);
}

void AllianceLeaderboardTabHub::Setup(const Json::Value&) {
  YourRank->SetText("");
  CoolDownTimer->SetText("");
  EventManager& events = App().GetEventManager();
  _heard.On(events, Ranks::AllianceTopRankRefreshName, {this, &AllianceLeaderboardTabHub::OnRankUpdate});
  _heard.On(events, Ranks::AllianceTopRewardsRefreshName,
            {this, &AllianceLeaderboardTabHub::OnRewardsUpdate});
  _heard.On(events, Ranks::AllianceTopRefreshName, {this, &AllianceLeaderboardTabHub::OnTopAlliancesUpdate});
  App().GetAllianceMissionController().RequestAllianceLeaderboardInfo(true);
}

void AllianceLeaderboardTabHub::OnRankUpdate(const AllianceScoreRank& mine) {
  YourRank->SetText(
      T("tf_alliance_mission_yourrank_yourscore",
        {{"rank", std::to_string(mine.AllianceRank)}, {"score", Culture::Format(mine.AllianceScore)}}));
  const int64_t left = App().GetAllianceMissionController().GetCurrentAllianceLeaderboardTimeLeft();
  _end.Ask(ServerTime::Now + left,
           {this, [] { App().GetAllianceMissionController().RequestAllianceLeaderboardInfo(false); }});
}

void AllianceLeaderboardTabHub::OnTopAlliancesUpdate(const std::vector<AllianceLeaderboardData>& ranking) {
  FrameworkHelpers::ClearChildrenUnderRootObject(elementGrid->Owner());
  for (const AllianceLeaderboardData& data : ranking)
    AddRow<AllianceMissionLeaderBEntryHub>("AllianceRankingEntryUI", elementGrid)->Setup(data);
  elementGrid->Reposition();
  scrollView->ShowStart();
}

void AllianceLeaderboardTabHub::OnRewardsUpdate(const std::vector<AllianceLeaderboardRewardsData>& tiers) {
  FrameworkHelpers::ClearChildrenUnderRootObject(rewardElementGrid->Owner());
  for (const AllianceLeaderboardRewardsData& tier : tiers)
    AddRow<AllianceLeaderboardRewardHub>("AllianceRankingRewardUI", rewardElementGrid)->Setup(tier);
  rewardElementGrid->Reposition();
  rewardScrollView->ShowStart();
}

void AllianceLeaderboardTabHub::OnFrame() {
  const int64_t left = App().GetAllianceMissionController().GetCurrentAllianceLeaderboardTimeLeft();
  if (left > 0) {
    CoolDownTimer->SetText(T("tf_alliance_mission_leaderboard_cooldown", {{"time", DurationText(left)}}));
  }
}
