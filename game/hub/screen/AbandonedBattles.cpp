// If a battle of any kind was interrupted, tells the player at home what that has cost.
#include "game/battle/OutpostManager.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroScreens.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"

namespace {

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

// If the server has not settled that battle yet, it is asked to do so first. A player who has left the hub by
// then is told on the next return.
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
  // The server may not know yet how the last battle has ended.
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
