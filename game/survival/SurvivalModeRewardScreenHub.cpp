#include "game/survival/SurvivalModeRewardScreenHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Tweens.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeMapUIController.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/ui/kit/rewards/RewardShelf.h"

namespace {

const Json::Registered<RewardsSurvivalModeAnimationController> entrance;
const Json::Registered<SurvivalModeRewardScreenHub> registered;

}  // namespace

// --- the animation

void RewardsSurvivalModeAnimationController::Describe(Type<RewardsSurvivalModeAnimationController>& type) {
  type.Base<TallyAnimationController>();
  JSON_FIELDS(RewardsSurvivalModeAnimationController, threatsClearedPercentageLabel,
              threatsClearedProgressBar, threatPercentAnimationTicks, threatPercentAnimationTime);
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

void RewardsSurvivalModeAnimationController::ShowFinalState() {
  TallyAnimationController::ShowFinalState();
  ShowShare(Share(false));
}

Routine RewardsSurvivalModeAnimationController::Play(Action<> callback) {
  PrepareStage();
  ShowShare(Share(true));
  co_await StrikeTitle();
  co_await RaiseBody();
  Start(AnimateThreatPercentage());
  co_await BringOnRewards();
  co_await BringOnReturnButton();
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
  JSON_FIELDS(SurvivalModeRewardScreenHub, animationController, threatLevelLabel, threatsClearedSubtitleLabel,
              threatsClearedNumLabel, today, shelf);
}

void SurvivalModeRewardScreenHub::SetupFromBattle() {
  ShowDay();
  _heard.On(App().GetEventManager(), SurvivalModeManager::SurvivalModeUserDataUpdatedMessage,
            {this, &SurvivalModeRewardScreenHub::ShowDay});
  shelf->Fill(_data->rewards, RewardShelf::Icons::WaitForTheirTurn, false);
  animationController->SetData(_data);
  animationController->SetVisible(true, {this, [] { App().GetProfile().PerformPlayerLevelUp(); }},
                                  _data->noAnimation);
}

// A new day may have begun during the battle.
void SurvivalModeRewardScreenHub::ShowDay() {
  const SurvivalModeManager& run = App().GetSurvivalModeManager();
  today->SetActive(run.LastBattleIsOfToday);
  if (!run.LastBattleIsOfToday) return threatsClearedSubtitleLabel->SetText(T("survival_result_yesterday"));
  threatLevelLabel->SetText(T(ThreatLevelText(run)));
  threatsClearedNumLabel->SetText(std::to_string(run.NumNodesCleared));
  threatsClearedSubtitleLabel->SetText(T(run.NumNodesCleared == 1
                                             ? "tf_survival_mode_rewards_threats_cleared_singular"
                                             : "tf_survival_mode_rewards_threats_cleared_plural"));
}

void SurvivalModeRewardScreenHub::OnBack() {
  if (!TakePress()) return;
  Close();
  App().SwitchToState(std::string(SkyholmState::StateKey),
                      std::make_shared<SkyholmStateParams>(SurvivalModeMapUIController::UIKey, std::any()));
}
