#pragma once

#include "game/ui/kit/rewards/RewardsAnimationController.h"

struct RewardsFlowData;

// The entrance of a result that counts something up between the title and the rewards: trophies, a day's
// threats. The way on comes last. Each kind puts its own steps among these.
class TallyAnimationController : public RewardsAnimationController {
 public:
  static void Describe(Type<TallyAnimationController>& type);

  void SetData(std::shared_ptr<const RewardsFlowData> data) { _data = std::move(data); }

 protected:
  void ShowFinalState() override;
  void PrepareStage();
  Routine RaiseBody();  // with the title over it
  Routine BringOnRewards();
  Routine BringOnReturnButton();

  std::shared_ptr<const RewardsFlowData> _data;

 private:
  std::vector<Ref<IUIStates>> RewardElements() const;

  Ref<Widget> rewardsRoot;
  Ref<Object> returnButton;
};
