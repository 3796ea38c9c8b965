#include "game/survival/SurvivalModeRewardScreenHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Tweens.h"
#include "game/app/OstrelApp.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeMapUIController.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/kit/rewards/RewardShelf.h"

using namespace TeamScreens;

namespace {

const Json::Registered<RewardsSurvivalModeAnimationController> entrance;
const Json::Registered<SurvivalModeRewardScreenHub> registered;

// A player who was torn out of a fight hears how it has ended. If the server still waits for that fight, it
// is asked to settle it first.
void ShowAbandonedBattles() {
  SurvivalModeManager& run = App().GetSurvivalModeManager();
  while (const auto result = run.PopNextAbandonedBattleResults()) {
    RewardsV2UIController::ShowFromBattleResults(result);
    run.TrackBattle(*result, true);
  }
}

const SkyholmReturnPopup abandoned(SkyholmReturnPopup::AbandonedSurvivalBattles, [] {
  SurvivalModeManager& run = App().GetSurvivalModeManager();
  if (run.ActiveBattleExists && run.NumAbandonedBattles() == 0) {
    run.RefetchData(Action<>(&ShowAbandonedBattles));
    return false;
  }
  const bool any = run.NumAbandonedBattles() > 0;
  ShowAbandonedBattles();
  return any;
});

}  // namespace

// --- the entrance

void RewardsSurvivalModeAnimationController::Describe(Type<RewardsSurvivalModeAnimationController>& type) {
  type.Base<RewardsAnimationController>();
  JSON_FIELDS(RewardsSurvivalModeAnimationController, rewardsRoot, returnButton,
              threatsClearedPercentageLabel, threatsClearedProgressBar, threatPercentAnimationTicks,
              threatPercentAnimationTime);
}

float RewardsSurvivalModeAnimationController::Share(bool before) const {
  const SurvivalModeManager& run = App().GetSurvivalModeManager();
  const int32_t won = before && _data->battleResults->Conquered ? 1 : 0;
  return static_cast<float>(std::max(run.NumNodesCleared - won, 0)) /
         static_cast<float>(std::max(run.TotalNodes(), 1));
}

void RewardsSurvivalModeAnimationController::ShowShare(float share) {
  threatsClearedProgressBar->SetValue(share);
  threatsClearedPercentageLabel->SetText(std::to_string(RoundHalfToEven(share * 100)) + "%");
}

void RewardsSurvivalModeAnimationController::SetVisible(bool visible, Action<> callback, bool immediate) {
  if (!visible) {
    TitleContainer->SetAlpha(0);
    Body->SetAlpha(0);
  } else if (immediate) {
    TitleContainer->SetAlpha(1);
    TitleContainer->Owner().SetLocalScale(Vec3(1));
    TitleContainer->Owner().SetLocalPosition(TitleContainterEndPosition);
    for (const Ref<Widget>& hidden :
         std::initializer_list<Ref<Widget>>{SecondTitle, ThirdTitle, TitleBackground})
      hidden->SetAlpha(0);
    Body->SetAlpha(1);
    ShowShare(Share(false));
    for (const Ref<IUIStates>& reward : rewardsRoot->Owner().GetAllInTree<IUIStates>())
      reward->SetVisible(true, {}, true);
    callback();
  } else {
    Start(Play(std::move(callback)));
  }
}

Routine RewardsSurvivalModeAnimationController::Play(Action<> callback) {
  constexpr float step = 0.2f, afterStep = 0.14f;
  SetTheStage();
  rewardsRoot->SetAlpha(0);
  returnButton->SetActive(false);
  const std::vector<Ref<IUIStates>> rewards = rewardsRoot->Owner().GetAllInTree<IUIStates>();
  for (const Ref<IUIStates>& reward : rewards) reward->SetVisible(false);
  ShowShare(Share(true));
  co_await StrikeTitle();
  LiftTitle();
  Body->Owner().SetLocalPosition(BodyEndPosition - Vec3(0, 200, 0));
  Move(*Body, BodyEndPosition, step);
  Fade(*Body, 1, 0.05f);
  co_await Seconds(step);
  co_await SettleTitle();
  Start(AnimateThreatPercentage());
  if (!rewards.empty()) {
    Fade(*rewardsRoot, 1, 0.05f);
    rewardsRoot->Owner().SetLocalScale({0.01f, 1, 1});
    Scale(*rewardsRoot, 1, step);
    co_await Seconds(step + afterStep);
  }
  for (const Ref<IUIStates>& reward : rewards) {
    if (reward) reward->SetVisible(true);
    co_await Seconds(0.25f);
  }
  returnButton->SetActive(true);
  returnButton->SetLocalScale(Vec3(1.1f));
  TweenScale::Begin(*returnButton, step, Vec3(1));
  co_await Seconds(step + afterStep);
  callback();
}

Routine RewardsSurvivalModeAnimationController::AnimateThreatPercentage() {
  const float from = Share(true), target = Share(false);
  const auto ticks = static_cast<float>(std::max(threatPercentAnimationTicks, 1));
  for (float tick = 1; from < target && tick <= ticks; ++tick) {
    ShowShare(from + (target - from) * tick / ticks);
    co_await Seconds(threatPercentAnimationTime / ticks);
  }
}

// --- the screen

void SurvivalModeRewardScreenHub::Describe(Type<SurvivalModeRewardScreenHub>& type) {
  type.Base<RewardsV2UIController>();
  JSON_FIELDS(SurvivalModeRewardScreenHub, animationController, locationLabel, threatLevelLabel,
              threatsClearedSubtitleLabel, threatsClearedNumLabel, shelf);
}

void SurvivalModeRewardScreenHub::SetupFromBattle() {
  const auto design = Design();
  const auto arena = design ? App().GetProtoDB().GetPrototype<ArenaPrototype>(design->Arena) : nullptr;
  locationLabel->SetText(arena ? ArenaPrototype::GetFullArenaName(App().GetLocalizationManager(), *arena)
                               : "");
  const SurvivalModeManager& run = App().GetSurvivalModeManager();
  threatLevelLabel->SetText(T(ThreatLevelText(run)));
  threatsClearedNumLabel->SetText(std::to_string(run.NumNodesCleared));
  threatsClearedSubtitleLabel->SetText(T(run.NumNodesCleared == 1
                                             ? "tf_survival_mode_rewards_threats_cleared_singular"
                                             : "tf_survival_mode_rewards_threats_cleared_plural"));
  shelf->Fill(_data->rewards, RewardShelf::Icons::WaitForTheirTurn, false);
  animationController->SetData(_data);
  animationController->SetVisible(true, {this, [] { App().GetProfile().PerformPlayerLevelUp(); }},
                                  _data->noAnimation);
}

void SurvivalModeRewardScreenHub::OnBack() {
  if (!TakePress()) return;
  Close();
  if (SkyholmState::Current())
    return SurvivalModeMapUIController::Show();  // an abandoned fight, told of there
  App().SwitchToState(std::string(SkyholmState::StateKey),
                      std::make_shared<SkyholmStateParams>(SurvivalModeMapUIController::UIKey, std::any()));
}
