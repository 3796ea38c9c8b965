#include "game/battle/TurnBasedCombatState.h"

#include "engine/base/Clock.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Touch.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/battle/BattleKind.h"
#include "game/battle/CombatSummaryState.h"
#include "game/battle/HeadlessBattleView.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/hud/BattleReplayUIController.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/ArenaManager.h"
#include "game/combat/view/BattleAssetManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "game/profile/Profile.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"

namespace {

const Json::Registered<TurnBasedCombatState> registered;

// Who fought whom, for the log of both players.
void NameOpponents(const ProfileData& player, const BattleInstance& battle, BattleResultData& results) {
  results.AttackerName = player.Name;
  results.AttackerLevel = player.Level;
  results.DefenderName = battle.DefenderUserName;
  results.DefenderLevel = battle.DefenderLevel;
  results.AttackerVictoryPointCount = results.DefenderVictoryPointCount = 0;

  const CharacterInstance &attacker = *battle.AttackerCharacters.at(0),
                          &defender = *battle.DefenderCharacterData.at(0);
  results.AttackerLeaderProtoId = attacker.ProtoID();
  results.AttackerLeaderRank = attacker.Rank();
  results.AttackerLeaderPrestigeCount = attacker.PrestigeCount();
  results.DefenderLeaderProtoId = defender.ProtoID();
  results.DefenderLeaderRank = defender.Rank();
  results.DefenderLeaderPrestigeCount = defender.PrestigeCount();
}

}  // namespace

// --- the beginning

void TurnBasedCombatState::OnStateEntered(const std::any& param) {
  if (!BattleModel::IsBattleHeadless()) ShowFloaters();
  _isSleepAllowed = false;
  _lastInputAt = Clock::SinceStart();
  App().SetDeviceCanSleep(false);  // the last battle's summary has allowed it

  const auto* battle = Parameter::If<std::shared_ptr<BattleInstance>>(param);
  if (!battle || !*battle)
    return LoggingManager::LogError("TurnBasedCombatState.OnStateEntered: BattleInstance param is null!");
  App().GetProfile().OutpostManager().CurrentBattleInstance = *battle;
  EventManager& events = App().GetEventManager();
  _heard.On(events, ArenaManager::SimArenaFinishEvent, {this, &TurnBasedCombatState::KeepResult});
  _heard.On(events, BattleWords::AllCombatPerformanceEndedEventName,
            {this, &TurnBasedCombatState::BattleEnded});
  _heard.On(events, OutpostManager::BattleFinishedEventName, {this, &TurnBasedCombatState::OnBattleFinished});
  if (IsReplay() && !BattleModel::IsBattleHeadless())
    App().GetUIManager().ReplaceLayer(UILayerEnums::ZozErevTopBarLayer, BattleReplayUIController::UIKey);
  if (IsReplay()) return LoggingManager::LogError("Playing replays is not supported");
  StartBattle(**battle);
  TrackStart(**battle);
}

// Uses the floaters of the arena if it has its own.
void TurnBasedCombatState::ShowFloaters() const {
  UIManager& ui = App().GetUIManager();
  if (const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>()) {
    ui.AppendToLayer(UILayerEnums::FloatersLayer, *floaters);
  } else {
    ui.AppendToLayer(UILayerEnums::FloatersLayer, FloatersUIController::UIKey);
  }
}

void TurnBasedCombatState::StartBattle(BattleInstance& battle) const {
  const auto conditions =
      App().GetProgressionDataManager().BattleSpecialConditionsData().GetBattleSpecialConditions(
          BattleKind::Of(battle).SpecialConditionsOf(battle));
  BattleManager::MoveIds attackerMoves, defenderMoves;
  if (conditions) {
    attackerMoves.assign(conditions->AttackerMoves.begin(), conditions->AttackerMoves.end());
    defenderMoves.assign(conditions->DefenderMoves.begin(), conditions->DefenderMoves.end());
  }

  BattleManager& host = App().GetBattleManager();
  if (BattleModel::IsBattleHeadless()) {
    battle.AttackerController = battle.DefenderController = CharacterControllerType::AICharacterControllerV2;
    return host.StartNewBattle<HeadlessBattleView, ArenaManager>(battle, attackerMoves, defenderMoves);
  }
  host.StartNewBattle<ChoreographySequencer, ArenaManager>(battle, attackerMoves, defenderMoves);
}

void TurnBasedCombatState::TrackStart(const BattleInstance& battle) const {
  if (battle.ScriptedBattle.empty()) return;
  const BattleModel& model = *App().GetBattleManager().BattleModel();
  TrackingManager& tracking = TrackingManager::Current();
  tracking.StartedBattle(battle, model.CachedTrackingAIState,
                         Helpers::RoundToInt(model.GetPlayerPrefsAnimationSpeed()),
                         BattleKind::Of(battle).OpponentIn(battle));
  tracking.CurrencySpentForBattle(battle);
}

void TurnBasedCombatState::OnUpdate() {
  if (!Touch::Active().empty()) _lastInputAt = Clock::SinceStart();  // a gamepad counts, too
  if (_isSleepAllowed ||
      Clock::SinceStart() - _lastInputAt <= App().GetGlobalConfig().inactiveTimeToAllowSleep)
    return;
  App().SetDeviceCanSleep(true);
  _isSleepAllowed = true;
}

// --- the end

void TurnBasedCombatState::PlayEndMusic(bool victory) const {
  constexpr float fade = 0.1f;
  MusicManager& music = App().GetMusicManager();
  const char* track =
      victory ? BattleAssetManager::SummaryVictoryMusicTrack : BattleAssetManager::SummaryDefeatMusicTrack;
  if (music.HasMusicTrack(track)) music.PlayMusic(music.GetMusicTrack(track), true, fade, false);
}

// Called after the last blow. From now on the result counts, even if the game is closed during the heroes'
// closing poses and lines.
void TurnBasedCombatState::KeepResult() const {
  const BattleModel& model = *App().GetBattleManager().BattleModel();
  const BattleInstance& battle = *model.CurrentBattleInstance();
  if (battle.IsFakeBattle) return;
  BattleResultData& results = *model.BattleResults();
  results.IsPVP = battle.IsPVP;
  if (battle.IsPVP) NameOpponents(App().GetProfile().ProfileData(), battle, results);
  results.StayAndConquer = false;
  App().GetProfile().OutpostManager().KeepResult(model);
}

void TurnBasedCombatState::BattleEnded(bool victory) const {
  PlayEndMusic(victory);
  LoggingManager::Log("BATTLE SIM COMPLETE");
  // Pop-ups of the application stay, because closing one may restart the game.
  App().GetEventManager().TriggerEvent(PopupManager::DISMISS_CURRENT_POPUP_EVENT,
                                       std::string(PopupManager::DefaultTendrilId));
  const BattleModel& model = *App().GetBattleManager().BattleModel();
  if (model.CurrentBattleInstance()->IsFakeBattle) return FinishFakeBattle(model);
  App().GetProfile().OutpostManager().FinishBattle(model);
}

// The server does not know about fake battles.
void TurnBasedCombatState::FinishFakeBattle(const BattleModel& model) const {
  const BattleInstance& battle = *model.CurrentBattleInstance();
  const auto results = std::make_shared<BattleResultData>(*model.BattleResults());
  results->ScriptedBattleID = battle.ScriptedBattle;
  results->AttackerPowerScore = battle.GetAttackersPower();
  results->DefenderPowerScore = battle.GetDefendersPower();
  App().GetEventManager().QueueEvent(OutpostManager::BattleFinishedEventName, results);
  App().GetProfile().OutpostManager().CurrentBattleInstance = nullptr;
}

void TurnBasedCombatState::OnBattleFinished(const std::shared_ptr<BattleResultData>& results) const {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenOverlayLayer);
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultPopupLayer);
  const bool hasSummary = !BattleModel::IsBattleHeadless() && !results->ScriptedBattleID.empty();
  App().SwitchToState(std::string(hasSummary ? CombatSummaryState::StateKey : SkyholmState::StateKey));
  if (results->Conquered) FollowTutorial(*results);
}

void TurnBasedCombatState::FollowTutorial(const BattleResultData& results) const {
  if (App().GetFTUEManager().TriggerEvent(FTUETrigger::CampaignBattleSuccessTrigger)) return;
  ProfileData& player = App().GetProfile().ProfileData();
  if (player.HasSeen(FTUESeenFlags::FTUEExtraZelbruntStarted) &&
      !player.HasSeen(FTUESeenFlags::UnlockFourthCharacter)) {
    player.TryMarkAsSeen(FTUESeenFlags::SecondBattleVictory);
    player.TryMarkAsSeen(FTUESeenFlags::UnlockFourthCharacter);
    RateMeUIHub::flagForShow("showRateMeFourthCharacterUnlock", "FTUE4thCharacterUnlock", "");
  } else if (results.ScriptedBattleID == KnownIds::Current().secondBattle &&
             player.TryMarkAsSeen(FTUESeenFlags::SecondBattleVictory)) {
    player.TryMarkAsTempSeen("DisplaySecondBattleVictoryTempFTUE");
  }
}

void TurnBasedCombatState::OnStateExited() {
  _battleReplayData.reset();
  _heard.End();
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::ZozErevTopBarLayer);
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::FloatersLayer);
}
