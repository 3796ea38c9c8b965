#pragma once

#include "game/battle/results/RewardsV2UIController.h"
#include "game/ui/kit/rewards/RewardsAnimationController.h"

class ProgressBar;
class RewardShelf;

// The entrance of the result: after the title the day's bar fills by what has been cleared, and the rewards
// follow.
class RewardsSurvivalModeAnimationController final : public RewardsAnimationController {
 public:
  static void Describe(Type<RewardsSurvivalModeAnimationController>& type);

  void SetData(std::shared_ptr<const RewardsFlowData> data) { _data = std::move(data); }
  void SetVisible(bool visible, Action<> callback = {}, bool immediate = false) override;

 private:
  float Share(bool before) const;  // of the day's threats
  void ShowShare(float share);
  Routine Play(Action<> callback);
  Routine AnimateThreatPercentage();

  Ref<Widget> rewardsRoot;
  Ref<Object> returnButton;
  Ref<Label> threatsClearedPercentageLabel;
  Ref<ProgressBar> threatsClearedProgressBar;
  int32_t threatPercentAnimationTicks = 25;
  float threatPercentAnimationTime = 0.5f;

  std::shared_ptr<const RewardsFlowData> _data;
};

// How a fight of the long afternoon has ended, and how far the day has come.
class SurvivalModeRewardScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.survival";
  static void Describe(Type<SurvivalModeRewardScreenHub>& type);

  void OnBack() override;  // to the map of the threats

 private:
  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override { return {}; }

  Ref<RewardsSurvivalModeAnimationController> animationController;
  Ref<Label> locationLabel, threatLevelLabel, threatsClearedSubtitleLabel, threatsClearedNumLabel;
  Ref<RewardShelf> shelf;
};
