#include "game/survival/SurvivalModeRewardScreenHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/OutpostManager.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/HelpersPopups.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroScreens.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeMapUIController.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/ui/kit/rewards/RewardShelf.h"

namespace {

const Json::Registered<RewardsSurvivalModeAnimationController> entrance;
const Json::Registered<SurvivalModeRewardScreenHub> registered;

std::string NamesOfTheFallen(const BattleResultData& battle) {
  std::string names;
  for (const auto& [id, status] : battle.AttackerCharacterStatus) {
    const auto hero = App().GetProfile().CharacterManager().GetCharacterById(id);
    if (hero && status.IsDead())
      names += (names.empty() ? "" : ", ") + ("[ffa600]" + HeroScreens::NameOf(*hero) + "[-]");
  }
  return names;
}

std::string WhatItHasCost(const BattleResultData& battle) {
  if (battle.IsSurvivalMode) return T("tf_survival_abandoned_popup_desc", {{"0", NamesOfTheFallen(battle)}});
  const int32_t trophies = -battle.AttackerVictoryPointGain;
  return trophies > 0 ? T("arena_abandoned", {{"trophies", std::to_string(trophies)}})
                      : T("battle_abandoned");
}

// A player who was torn out of a fight, of whatever kind, hears what it has cost. If the server still waits
// for that fight, it is asked to settle it first; whoever has left the hub by then hears of it on the next
// return.
void ShowAbandonedBattles() {
  if (!SkyholmState::Current()) return;
  SurvivalModeManager& run = App().GetSurvivalModeManager();
  while (const auto result = run.PopNextAbandonedBattleResults()) {
    Helpers::QueueBasicPopup(T("tf_survival_abandoned_popup_title"), WhatItHasCost(*result),
                             T("tf_survival_abandoned_popup_button"), {}, true, PopupImportance::Normal, true,
                             SkyholmState::PopupSequence);
    if (result->IsSurvivalMode) run.TrackBattle(*result, true);
  }
}

const SkyholmReturnPopup abandoned(SkyholmReturnPopup::AbandonedBattles, [] {
  SurvivalModeManager& run = App().GetSurvivalModeManager();
  // The server may have yet to hear how the last one has ended.
  if (App().GetProfile().OutpostManager().HasUnsentResult()) return false;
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

// Another one may have begun during the fight.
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
