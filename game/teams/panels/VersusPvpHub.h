#pragma once

#include "engine/objects/Object.h"
#include "game/data/records/Reward.h"

class BattleInstance;
class Label;
class VersusTeamLeaderInfoHub;
class Widget;
struct VersusScreenParams;

// The other side in the arena: the opponent, the defenders, and what a victory brings. A tap on their leader
// turns to what that one does for them.
class VersusPvpHub final : public Component {
 public:
  static void Describe(Type<VersusPvpHub>& type);

  // later: an IPvpMatchEntry in its place
  struct Match {
    std::shared_ptr<const BattleInstance> battle;
    int32_t opponentTrophies = 0;
    std::vector<Reward> rewards = {};
    std::string victoryPointRange = "";
  };

  // The callback hears the power of the defenders.
  void Setup(const VersusScreenParams& params, const Match& match,
             const Action<int32_t>& setRecommendedScore);
  void ShowEnemyInfo();
  void HideEnemyInfo();
  void OnInformationClicked();

 private:
  void ShowRewards(const Match& match);

  Ref<Label> PlayerName, EnemyTeamPower, EnemyTrophiesCount, TrophiesRewardCount, pvpCurrencyRewardCount;
  std::vector<Ref<Widget>> EnemyPositions;
  Ref<Object> MainPvpScreen;
  Ref<VersusTeamLeaderInfoHub> EnemyTeamInfoHub;
};
