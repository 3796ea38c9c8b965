#include "game/battle/results/RewardsV2UIController.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/battle/BattleButton.h"
#include "game/battle/BattleKind.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/results/WaysOut.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

void RewardsV2UIController::Describe(Type<RewardsV2UIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(RewardsV2UIController, titleLabel, locationLabel, topBar, playAgainButton, backToMap,
              upgradeButton, buttonGrid, waysBack, onlyWayHome);
  type.Operation("OnGoHome", &RewardsV2UIController::OnGoHome);
  type.Operation("OnUpgrade", &RewardsV2UIController::OnUpgrade);
  type.Operation("OnPlayAgain", &RewardsV2UIController::OnPlayAgain);
}

void RewardsV2UIController::ShowFromBattleResults(const std::shared_ptr<BattleResultData>& results) {
  const auto data = std::make_shared<RewardsFlowData>(
      RewardsFlowData{.rewards = results->Rewards, .battleResults = results});
  App().GetUIManager().Show(BattleKind::Of(*results).ResultScreen(*results), data, 0,
                            UILayerEnums::BattleRewardsLayer);
}

void RewardsV2UIController::ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                                            const std::string& titleLocKey, const std::string& headerLocKey,
                                            Action<> onClose, const std::string& buttonLocText,
                                            LayerIndex layer) {
  RewardsPopupHub::ShowFromRewards(std::move(rewards), flowType, titleLocKey, headerLocKey,
                                   std::move(onClose), "", buttonLocText, layer);
}

// --- opening and closing

void RewardsV2UIController::OnEnter(const std::shared_ptr<RewardsFlowData>& param) {
  _data = param;
  const auto place = Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), App().GetCampaignManager(),
                                                           Results().ScriptedBattleID);
  if (place) {
    _campaign = place->campaign;
    _mapIndex = place->mapIndex;
    _mapId = place->mapID;
  }
  titleLabel->SetText(T(Results().Conquered ? "tf_victory" : "tf_defeat"));
  if (locationLabel) locationLabel->SetText(Location());
  if (playAgainButton) SetupButton(*playAgainButton, Results().ScriptedBattleID, "tf_play_again");
  SetShown(playAgainButton, MapIsAvailable() && Cutscene().empty());
  OfferWaysBack();
  SetupFromBattle();
  if (buttonGrid) buttonGrid->Reposition();
  ShowTopBar();
  _heard.On(App().GetEventManager(), OutpostManager::PVPTargetsFoundEventName,
            {this, &RewardsV2UIController::FightOpponent});
}

// Whoever has searched for an opponent from here fights at once, with the last team.
void RewardsV2UIController::FightOpponent(const std::string& battleId) const {
  Profile& player = App().GetProfile();
  const int32_t team =
      player.SuperteamManager().GetLastUsedOrFirstValidSuperteam(player.CharacterManager().OwnedCharacters());
  player.OutpostManager().StartPvPBattle(battleId, team);
}

// After a defeat early in the game, the only way leads home, where the player learns what helps.
void RewardsV2UIController::OfferWaysBack() {
  const bool areOpen = WaysOut::AreOpen();
  const bool isOnlyHome = !areOpen && (!MapIsAvailable() || !Results().Conquered);
  backToMap->isClickEnabled = areOpen;
  SetShown(upgradeButton, areOpen);
  if (!waysBack) return;
  if (!MapIsAvailable()) backToMap->Owner().GetInTree<Label>(true)->SetText(T("tf_close"));
  backToMap->Owner().Parent()->SetActive(areOpen);  // together with its place in the row
  SetShown(waysBack, !isOnlyHome);
  SetShown(onlyWayHome, isOnlyHome);
  waysBack->Reposition();
}

void RewardsV2UIController::OnExit(int32_t) {
  _heard.End();
  if (_data) _data->noAnimation = true;
}

void RewardsV2UIController::ShowTopBar() {
  topBar->InvokeOnEnter(1, std::make_shared<UITopBarHub::UITopBarParams>(
                               UITopBarHub::UITopBarParams{.currencies = Currencies()}));
  for (const Ref<BoxCollider>& finger : topBar->Owner().GetAllInTree<BoxCollider>(true))
    finger->SetEnabled(false);
}

std::string RewardsV2UIController::Location() const {
  const auto arena = ArenaPrototype::OfBattle(App().GetProtoDB(), Results().ScriptedBattleID);
  return arena ? ArenaPrototype::GetFullArenaName(App().GetLocalizationManager(), *arena) : "";
}

std::shared_ptr<const ScriptedBattlePrototype> RewardsV2UIController::Design() const {
  return App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(Results().ScriptedBattleID);
}

void RewardsV2UIController::SetupButton(BattleButton& button, const std::string& battleId,
                                        const std::string& textId) const {
  const bool isPvp = Results().IsPVP;
  button.SetupButton(battleId, T(textId), isPvp ? TrackingManager::st1Pvp : TrackingManager::st1Battle,
                     isPvp ? Results().MatchmakingBand : battleId, false, false);
}

// --- the buttons

void RewardsV2UIController::OnPlayAgain() {
  OpenVersusScreen(Results().ScriptedBattleID);
}

void RewardsV2UIController::OpenVersusScreen(const std::string& battleId) const {
  if (_isHandlingPress) return;
  Profile& player = App().GetProfile();
  player.LevelUp ? player.PerformPlayerLevelUp() : VersusScreenParams::GenerateParams(battleId).Show();
}

void RewardsV2UIController::OnGoHome() {
  LeaveToRoom("", std::make_shared<BaseSkyholmRoomParams>());
}

void RewardsV2UIController::OnUpgrade() {
  if (!TakePress()) return;
  const std::string cutscene = Cutscene();
  const bool unlocksChapter = _unlockNewChapter;
  Close();
  WaysOut::ToHeroes(cutscene, unlocksChapter);
}

void RewardsV2UIController::LeaveToRoom(const std::string& roomName,
                                        const std::shared_ptr<BaseSkyholmRoomParams>& params) {
  // On the map, a new level would hide what the victory has changed there, so it comes first.
  Profile& player = App().GetProfile();
  if (!roomName.empty() && !_isHandlingPress && player.LevelUp) return player.PerformPlayerLevelUp();
  if (!TakePress()) return;
  params->cutscene = Cutscene();
  const bool hasMap = MapIsAvailable(), unlocksChapter = _unlockNewChapter;
  Close();
  hasMap ? WaysOut::ToRoom(roomName, params, unlocksChapter) : WaysOut::ToHub();
}

// The one that the hub plays before anything else.
std::string RewardsV2UIController::Cutscene() const {
  return Results().Conquered ? App().GetBattleManager().Stage()->EncounterTreatment().ReturnToMapCutscene()
                             : "";
}
