#pragma once

#include "game/ui/kit/rewards/TallyAnimationController.h"

class BattleResultData;

// The entrance of the arena's result: the title and the stars as after every battle, then the trophies of
// both sides count through what they have won or lost, each star hands over its share, a new league is
// stamped on, and the rewards follow.
class RewardsPvPAnimationController final : public TallyAnimationController {
 public:
  static void Describe(Type<RewardsPvPAnimationController>& type);

  // How many trophies that side has, and in colors what it has just gained. At 0 it is as before the battle,
  // at 1 all but the stars' share is counted.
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
  std::vector<Ref<Label>> StarLabels;  // as many as stars
};
