#pragma once

#include "game/ui/kit/rewards/RewardsAnimationController.h"

class BattleResultData;
class Sprite;
class UIButton;
struct RewardsFlowData;

// The entrance of the arena's result: the title and the stars as after every battle, then the trophies of
// both sides count through what they have won or lost, each star hands over its share, a new league is
// stamped on, and the rewards follow.
class RewardsPvPAnimationController final : public RewardsAnimationController {
 public:
  static void Describe(Type<RewardsPvPAnimationController>& type);

  void SetData(std::shared_ptr<const RewardsFlowData> data) { _data = std::move(data); }
  void SetVisible(bool visible, Action<> callback = {}, bool immediate = false) override;

  // How many trophies that side has, and in colors what it has just gained. At 0 it is as before the battle,
  // at 1 all but the stars' share is counted.
  static void SetScaledVictoryPointsLabel(Label& label, const BattleResultData& result, bool isPlayer,
                                          float t);

 private:
  const BattleResultData& Results() const;
  std::vector<Ref<IUIStates>> RewardElements() const;
  void ShowFinalState();
  void PrepareStage();
  void ShowStarPoints();

  Routine Play(Action<> callback);
  Routine RaiseBody();
  Routine Tally();
  Routine CollectStarPoints();
  Routine StampNewLeague();
  Routine BringOnRewards();

  Ref<Label> playerVPPoints, opponentVPPoints, newLeague;
  Ref<Widget> rewardsRoot;
  Ref<Object> returnButton;
  std::vector<Ref<Label>> StarLabels;  // as many as stars

  std::shared_ptr<const RewardsFlowData> _data;
};
