#include "game/arena/PvpRewardsElementHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/arena/PvpUIController.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<PvpRewardsElementHub> registered;

void PvpRewardsElementHub::Describe(Type<PvpRewardsElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(PvpRewardsElementHub, leagueIcon, leaderboardPositionIcon, rowBg, leagueName, vpCount,
              leaderboardPositionText, pvpShardRewardCount, pvpCurrencyRewardCount, yourLeagueText,
              shardPosition, currencyPosition, Ranks, Trophies);
}

void PvpRewardsElementHub::Setup(const PvPMatchManager::PvpRewards& league) {
  leagueIcon->SetSpriteName(league.LeagueIcon);
  leagueName->SetText(T(league.LeagueName));
  vpCount->SetText(Culture::Format(league.PlayerVp.Value));
  leaderboardPositionText->SetText(Culture::Format(league.LeaderboardPlayerRank));
  PvpUIController::ShowRankIcon(*leaderboardPositionIcon, league.LeaderboardPlayerRank);
  SetShown(Ranks, league.LeaderboardPlayerRank > 0);
  SetShown(Trophies, league.PlayerVp.Value > 0);

  const bool isOwn = App().GetPvpUIController().GetCurrentLeaderboardLeague() == league.Index;
  if (isOwn) rowBg->SetSpriteName("container_selected_pvp");
  yourLeagueText->SetText(T("tf_pvp_yourleague"));
  SetShown(yourLeagueText, isOwn);
  ShowReward(league.Rewards, "Currency", *pvpCurrencyRewardCount, *currencyPosition);
  ShowReward(league.Rewards, "Shard", *pvpShardRewardCount, *shardPosition);
}

void PvpRewardsElementHub::ShowReward(const std::vector<Reward>& rewards, const char* type, Label& count,
                                      Widget& place) const {
  const auto reward = std::ranges::find(rewards, type, &Reward::Type);
  count.SetText(reward == rewards.end() ? "" : PvpUIController::ToStringMultiply(reward->Amount));
  if (reward == rewards.end()) {
    LoggingManager::Log(std::string("The arena's league has no reward of the kind ") + type);
    return;
  }
  Helpers::CreateItemUIElementForReward(App(), *reward, &place, &place, Helpers::ElementFragmentSize::_52,
                                        false, false, ItemRewardIconHub::DecoratorDisplayMask::NONE);
}
