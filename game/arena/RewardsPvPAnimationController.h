#pragma once

#include "game/ui/kit/rewards/TallyAnimationController.h"

class BattleResultData;

// The animation of a result in the arena. First come the title and the stars, as after every battle. Then the
// trophies of both sides count up or down, each star adds its share, a new league is stamped on, and the
// rewards appear.
class RewardsPvPAnimationController final : public TallyAnimationController {
 public:
  static void Describe(Type<RewardsPvPAnimationController>& type);

  // Shows how many trophies a side has, with the latest gains in colors. If t is 0, these are the trophies
  // before the battle. If it is 1, everything except the stars' share is counted.
  static void SetScaledVictoryPointsLabel(Label& label, const BattleResultData& result, bool isPlayer,
                                          float t);

 private:
  const BattleResultData& Results() const;
  void ShowFinalState() override;
  void ShowStarPoints();

  Routine Play(Action<> callback) override;
  Routine Tally();
  Routine CollectStarPoints();
  Routine StampNewLeague();

  Ref<Label> playerVPPoints, opponentVPPoints, newLeague;
  std::vector<Ref<Label>> StarLabels;  // one for each star
};
