#include "game/ui/kit/rewards/TallyAnimationController.h"

#include "engine/toolkit/Tweens.h"
#include "game/ui/kit/rewards/RewardsFlowData.h"

namespace {

constexpr float appearTime = 0.2f, afterwards = 0.14f;

}  // namespace

void TallyAnimationController::Describe(Type<TallyAnimationController>& type) {
  type.Base<RewardsAnimationController>();
  JSON_FIELDS(TallyAnimationController, rewardsRoot, returnButton);
}

std::vector<Ref<IUIStates>> TallyAnimationController::RewardElements() const {
  return rewardsRoot->Owner().GetAllInTree<IUIStates>();
}

// If the animation was interrupted, some of this is still hidden.
void TallyAnimationController::ShowFinalState() {
  RewardsAnimationController::ShowFinalState();
  rewardsRoot->SetAlpha(_data->rewards.empty() ? 0 : 1);
  rewardsRoot->Owner().SetLocalScale(Vec3(1));
  returnButton->SetActive(true);
  returnButton->SetLocalScale(Vec3(1));
}

void TallyAnimationController::PrepareStage() {
  SetTheStage();
  rewardsRoot->SetAlpha(0);
  returnButton->SetActive(false);
  for (const Ref<IUIStates>& reward : RewardElements()) reward->SetVisible(false);
}

Routine TallyAnimationController::RaiseBody() {
  LiftTitle();
  Scale(*StarContainer, 1, appearTime);
  Body->Owner().SetLocalPosition(BodyEndPosition - Vec3(0, 200, 0));
  Move(*Body, BodyEndPosition, appearTime);
  Fade(*Body, 1, 0.05f);
  co_await Seconds(appearTime);
  co_await SettleTitle();
}

Routine TallyAnimationController::BringOnRewards() {
  if (_data->rewards.empty()) co_return;
  Fade(*rewardsRoot, 1, 0.05f);
  rewardsRoot->Owner().SetLocalScale({0.01f, 1, 1});
  Scale(*rewardsRoot, 1, appearTime);
  co_await Seconds(appearTime + afterwards);
  for (const Ref<IUIStates>& reward : RewardElements()) {
    if (reward) reward->SetVisible(true);
    co_await Seconds(0.25f);
  }
}

Routine TallyAnimationController::BringOnReturnButton() {
  returnButton->SetActive(true);
  returnButton->SetLocalScale(Vec3(1.1f));
  TweenScale::Begin(*returnButton, appearTime, Vec3(1));
  co_await Seconds(appearTime + afterwards);
}
