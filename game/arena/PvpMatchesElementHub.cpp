#include "game/arena/PvpMatchesElementHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/arena/PvpUIController.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/tooltips/InspectTooltipHub.h"

static const Json::Registered<PvpMatchesElementHub> registered;

void PvpMatchesElementHub::Describe(Type<PvpMatchesElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(PvpMatchesElementHub, heroPicker, victorySection, playerName, playerLevel, wonText, vpCount,
              enemyPowerScore, vpRewardCount, pvpCurrencyRewardCount, playButton, Inspect);
  type.Operation("PlayBattle", &PvpMatchesElementHub::PlayBattle);
  type.Operation("InspectPlayer", &PvpMatchesElementHub::InspectPlayer);
}

void PvpMatchesElementHub::Setup(const PvPMatchManager::Entry& match) {
  _matchData = match;
  const BattleInstance& battle = *match->battleInstance;
  const BattleInstance::Characters& team = battle.DefenderCharacterData;
  playerName->SetText(match->GetOpponentName());
  playerLevel->SetText(PvpUIController::LevelText(match->GetOpponentLevel()));
  vpCount->SetText(Culture::Format(match->opponentTrophies));
  enemyPowerScore->SetText(Culture::Format(battle.DefenderSuperteamData.GetPower(team)));
  if (!team.empty()) HeroPickerItemController::Place(Files::heroPrefab_70, *heroPicker, *team.front());

  SetShown(wonText, match->cleared);
  SetShown(victorySection, !match->cleared);
  if (match->cleared) return;
  playButton->UpdateCurrency(App().GetPvpUIController().GetCost(battle.ID), T("tf_battle"), "", "",
                             {.showInvalidClickMessage = false, .currencyPrompt = true});
  vpRewardCount->SetText(PvpUIController::VictoryPointsOf(*match));
  pvpCurrencyRewardCount->SetText(PvpUIController::TokensOf(*match));
}

void PvpMatchesElementHub::PlayBattle() {
  App().GetPvpUIController().Play(_matchData->battleInstance->ID);
}

void PvpMatchesElementHub::InspectPlayer() {
  const std::string& battleId = _matchData->battleInstance->ID;
  PvpUIController& arena = App().GetPvpUIController();
  Inspect->Setup(_matchData->GetOpponentName(), _matchData->battleInstance->DefenderUserID,
                 "pvp_opponents_inspect", {&arena, [&arena, battleId] { arena.InspectOpponent(battleId); }},
                 {}, {});
}

void PvpMatchesElementHub::SetupFTUE() {
  UIHighlight::On(heroPicker->Owner(), "InspectIcon");
}
