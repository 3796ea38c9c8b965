#pragma once

#include "engine/objects/Object.h"

class IPvpMatchEntry;
class Label;
class VersusTeamLeaderInfoHub;
class Widget;
struct VersusScreenParams;

// The right side of the screen before a battle in the arena: the opponent, the defenders, and the rewards for
// a victory. A tap on the defenders' leader shows what that hero does for them.
class VersusPvpHub final : public Component {
 public:
  static void Describe(Type<VersusPvpHub>& type);

  // The callback gets the power of the defenders.
  void Setup(const VersusScreenParams& params, const IPvpMatchEntry& match,
             const Action<int32_t>& setRecommendedScore);
  void ShowEnemyInfo();
  void HideEnemyInfo();
  void OnInformationClicked();

 private:
  Ref<Label> PlayerName, EnemyTeamPower, EnemyTrophiesCount, TrophiesRewardCount, pvpCurrencyRewardCount;
  std::vector<Ref<Widget>> EnemyPositions;
  Ref<Object> MainPvpScreen;
  Ref<VersusTeamLeaderInfoHub> EnemyTeamInfoHub;
};
