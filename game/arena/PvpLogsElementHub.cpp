#include "game/arena/PvpLogsElementHub.h"

#include "engine/toolkit/Label.h"
#include "game/arena/PvpUIController.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/tooltips/InspectTooltipHub.h"

static const Json::Registered<PvpLogsElementHub> registered;

void PvpLogsElementHub::Describe(Type<PvpLogsElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(PvpLogsElementHub, heroPicker, playerName, playerLevel, wonText, vpCount, timerText,
              revengeText, playButton, Inspect);
  type.Operation("PlayBattle", &PvpLogsElementHub::PlayBattle);
  type.Operation("InspectPlayer", &PvpLogsElementHub::InspectPlayer);
}

void PvpLogsElementHub::Setup(const BattleLogManager::Entry& attack) {
  _logsData = attack;
  const BattleInstance& battle = *attack->revengeBattleInstance;
  playerName->SetText(attack->opponentName);
  playerLevel->SetText(PvpUIController::LevelText(attack->opponentLevel));
  timerText->SetText(App().GetPvpUIController().GetTimeLeft(attack->time));
  vpCount->SetText(VictoryPointRange(attack->rewards, {}));
  if (!battle.DefenderCharacterData.empty()) {
    HeroPickerItemController::Place(Files::heroPrefab_70, *heroPicker, *battle.DefenderCharacterData.front());
  }

  const bool hasHeld = !attack->defeated, isOver = attack->revengeAttempted;
  wonText->SetText(T(hasHeld ? "tf_pvp_won" : "tf_pvp_lost"));
  revengeText->SetText(T(attack->revengeWon ? "tf_pvp_avenged" : "tf_pvp_revenge_failed"));
  SetShown(revengeText, !hasHeld && isOver);
  SetShown(playButton, !hasHeld && !isOver);
  if (hasHeld || isOver) return;
  playButton->UpdateCurrency(App().GetPvpUIController().GetCost(battle.ID), T("tf_revenge"), "", "",
                             {.showInvalidClickMessage = false, .currencyPrompt = true});
}

void PvpLogsElementHub::PlayBattle() {
  App().GetPvpUIController().Play(_logsData->revengeBattleInstance->ID);
}

void PvpLogsElementHub::InspectPlayer() {
  const std::string& battleId = _logsData->revengeBattleInstance->ID;
  PvpUIController& arena = App().GetPvpUIController();
  Inspect->Setup(_logsData->opponentName, _logsData->revengeBattleInstance->DefenderUserID,
                 "pvp_battleLog_inspect", {&arena, [&arena, battleId] { arena.InspectOpponent(battleId); }},
                 {}, {});
}
