#pragma once

#include "game/alliance/AllianceMissionInfo.h"
#include "game/alliance/BaseAllianceHUB.h"
#include "game/cellar/Moment.h"

class Grid;
class Label;
class ScrollView;
class Sprite;

// The ranking of all alliances by their missions, and the rewards for the best.
class AllianceLeaderboardTabHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceLeaderboardTabHub>& type);

  void Setup(const Json::Value& data) override;
  void OnFrame() override;

 private:
  void OnRankUpdate(const AllianceScoreRank& mine);
  void OnTopAlliancesUpdate(const std::vector<AllianceLeaderboardData>& ranking);
  void OnRewardsUpdate(const std::vector<AllianceLeaderboardRewardsData>& tiers);

  Ref<ScrollView> scrollView, rewardScrollView;
  Ref<Grid> elementGrid, rewardElementGrid;
  Ref<Label> YourRank, CoolDownTimer;
  Moment _end;  // asks for the next ranking
};

class AllianceMissionLeaderBEntryHub final : public Component {
 public:
  static void Describe(Type<AllianceMissionLeaderBEntryHub>& type);
  void Setup(const AllianceLeaderboardData& data);

 private:
  Ref<Label> AllianceName, AllianceIndex, AlliancePoints;
  Ref<Widget> AllianceEmblem;
  Ref<Sprite> AllianceBg;
};

class AllianceLeaderboardRewardHub final : public Component {
 public:
  static void Describe(Type<AllianceLeaderboardRewardHub>& type);
  void Setup(const AllianceLeaderboardRewardsData& tier);

 private:
  Ref<Label> Title, Amount0, Amount1;
  Ref<Widget> Icon0, Icon1;
};
