#pragma once

#include "game/battle/results/RewardsV2UIController.h"
#include "game/cellar/Listening.h"
#include "game/ui/kit/rewards/TallyAnimationController.h"

class ProgressBar;
class RewardShelf;

// The animation of the result. After the title, the day's bar fills up by the cleared threats, and then the
// rewards appear.
class RewardsSurvivalModeAnimationController final : public TallyAnimationController {
 public:
  static void Describe(Type<RewardsSurvivalModeAnimationController>& type);

 private:
  float Share(bool before) const;  // how much of the day is cleared
  void ShowShare(float share);
  void ShowFinalState() override;
  Routine Play(Action<> callback) override;
  Routine AnimateThreatPercentage();

  Ref<Label> threatsClearedPercentageLabel;
  Ref<ProgressBar> threatsClearedProgressBar;
  int32_t threatPercentAnimationTicks = 25;
  float threatPercentAnimationTime = 0.5f;
};

// The result of a battle at the long table, and how many of the day's threats are cleared.
class SurvivalModeRewardScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.survival";
  static void Describe(Type<SurvivalModeRewardScreenHub>& type);

  void OnBack() override;  // to the map of the threats

 private:
  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override { return {}; }
  void ShowDay();

  Listening _heard;
  Ref<RewardsSurvivalModeAnimationController> animationController;
  Ref<Label> threatLevelLabel, threatsClearedSubtitleLabel, threatsClearedNumLabel;
  Ref<Object> today;  // shows how many threats are cleared
  Ref<RewardShelf> shelf;
};
