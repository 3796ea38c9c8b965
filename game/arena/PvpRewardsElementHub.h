#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPMatchManager.h"

class Label;
class Sprite;
class Widget;

// A league: what it asks for, and what it brings when the cycle ends.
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
