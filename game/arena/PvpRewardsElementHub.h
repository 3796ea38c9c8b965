#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPMatchManager.h"

class Label;
class Sprite;
class Widget;

// A league: the trophies that it requires, and its rewards at the end of the cycle.
class PvpRewardsElementHub final : public Component {
 public:
  static void Describe(Type<PvpRewardsElementHub>& type);

  void Setup(const PvPMatchManager::PvpRewards& league);

 private:
  void ShowReward(const std::vector<Reward>& rewards, const char* type, Label& count, Widget& place) const;

  Ref<Sprite> leagueIcon, leaderboardPositionIcon, rowBg;
  Ref<Label> leagueName, vpCount, leaderboardPositionText, pvpShardRewardCount, pvpCurrencyRewardCount,
      yourLeagueText;
  Ref<Widget> shardPosition, currencyPosition, Ranks, Trophies;
};
