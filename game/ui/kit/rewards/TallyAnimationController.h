#pragma once

#include "game/ui/kit/rewards/RewardsAnimationController.h"

struct RewardsFlowData;

// The opening animation of a result that counts something up between the title and the rewards: trophies, or
// a day's threats. The button to go on appears last. Each kind of result adds its own steps.
class TallyAnimationController : public RewardsAnimationController {
 public:
  static void Describe(Type<TallyAnimationController>& type);

  void SetData(std::shared_ptr<const RewardsFlowData> data) { _data = std::move(data); }

 protected:
  void ShowFinalState() override;
  void PrepareStage();
  Routine RaiseBody();  // with the title above it
  Routine BringOnRewards();
  Routine BringOnReturnButton();

  std::shared_ptr<const RewardsFlowData> _data;

 private:
  std::vector<Ref<IUIStates>> RewardElements() const;

  Ref<Widget> rewardsRoot;
  Ref<Object> returnButton;
};
