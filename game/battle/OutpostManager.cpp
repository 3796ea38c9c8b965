#include "game/battle/OutpostManager.h"

#include "engine/device/Preferences.h"
#include "game/analytics/TrackingManager.h"
#include "game/battle/Allowance.h"
#include "game/battle/BattleKind.h"
#include "game/battle/TurnBasedCombatReadyState.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/ProfilePart.h"
#include "game/profile/SuperteamManager.h"
#include "game/system/OnlineTroubles.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Converter.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

const ProfilePart<OutpostManager> outpost(
    {.make = [](Profile& profile) { return std::make_unique<OutpostManager>(profile); },
     .load =
         [](OutpostManager& outposts, Profile&, const Json::Value& user) {
           outposts.Load(user["OutpostData"]);
           if (!user["BattleInstances"].IsNull()) outposts.LoadBattleInstances(user["BattleInstances"]);
         },
     .tearDown = &OutpostManager::Teardown});

// If false, the player has left the battle, or the game was restarted since.
bool IsBeingFought(const std::string& battleId) {
  const BattleManager& host = App().GetBattleManager();
  return host.Sim() && host.BattleModel()->CurrentBattleInstance()->ID == battleId;
}

void AddCost(const Json::Value& body, const char* member, const std::vector<Currency>& costs) {
  if (!costs.empty()) body.SetItem(member, Profile::CostOf(costs));
}

// Reads what the server says about a battle, whether it was fought or swept.
void ReadVerdict(const Json::Value& reply, const char* idMember, BattleResultData& results) {
  results.Rewards = Json::Converter::AsObjectList<Reward>(reply["Rewards"], &Reward::FromJson);
  results.Kind = reply["Kind"].Text();
  results.Conquered = reply["Conquered"].AsBoolean();
  results.ScriptedBattleID = reply["ScriptedBattleID"].Text();
  results.IsPVP = reply["IsPVP"].AsBoolean();
  results.IsSurvivalMode = reply["IsSurvivalMode"].AsBoolean();
  results.MatchmakingBand = reply["MatchmakingBand"].Text();
  results.CampaignId = reply["CampaignId"].Text();
  results.NodeId = reply["NodeId"].Text();
  results.MapId = reply["MapId"].Text();
  results.BattleID = reply[idMember].Text();
}

}  // namespace

OutpostManager& Profile::OutpostManager() {
  return outpost.Of(*this);
}

void OutpostManager::Load(const Json::Value& outpostData) {
  if (!outpostData.IsNull()) _pvpLastSearchTime = outpostData["PvPLastSearchTime"].AsLong();
}

void OutpostManager::Teardown() {
  _inFlight.clear();
  _battleInstances.clear();
  CurrentBattleInstance = nullptr;
  AttackSuperTeamID = -1;
  _pvpLastSearchTime = 0;
}

EventManager& OutpostManager::Events() const {
  return _profile.Services().app.GetEventManager();
}

std::string OutpostManager::T(Id textId) const {
  return _profile.Services().texts.T(textId);
}

// --- the list

void OutpostManager::LoadBattleInstances(const Json::Value& records) {
  ClearBattleInstances();
  for (const Json::Value& record : records.Elements()) {
    if (record.IsNull()) continue;
    AddNewBattleInstance(std::make_shared<BattleInstance>(record, _profile.Services().design,
                                                          CharacterControllerType::PlayerCharacterController,
                                                          CharacterControllerType::AICharacterControllerV2));
  }
}

OutpostManager::Battle OutpostManager::GetBattleInstanceById(std::string_view battleID) const {
  const auto found = std::ranges::find(_battleInstances, battleID, &BattleInstance::ID);
  return found == _battleInstances.end() ? nullptr : *found;
}

void OutpostManager::ClearBattleInstances() {
  std::erase_if(_battleInstances, [](const Battle& battle) { return !battle->IsFakeBattle; });
}

void OutpostManager::ClearFakeBattleInstances() {
  std::erase_if(_battleInstances, [](const Battle& battle) { return battle->IsFakeBattle; });
}

bool OutpostManager::IsInBattle() const {
  return CurrentBattleInstance || App().GetBattleManager().Sim();
}

// --- what is checked before anything is sent

bool OutpostManager::Refuse(Id titleId, Id bodyId) const {
  Helpers::QueueBasicPopup(T(titleId), T(bodyId));
  return false;
}

bool OutpostManager::CheckFunds(const std::vector<Currency>& costs, int64_t times) const {
  const auto isHeld = [&](const Currency& cost) {
    return _profile.HasEnoughCurrency(cost.Type, cost.Value * times);
  };
  return std::ranges::all_of(costs, isHeld) ||
         Refuse("tf_insufficient_funds_title", "tf_insufficient_funds_body");
}

bool OutpostManager::CheckTeam(int32_t superteamIndex) const {
  return _profile.SuperteamManager().GetSuperteamInstanceByIndex(superteamIndex) ||
         Refuse("tf_invalid_superteam_title", "tf_invalid_superteam_body");
}

// Whether the battle's map is open now, and the team may enter the battle.
bool OutpostManager::CheckEntry(Id scriptedBattleId, int32_t superteamIndex) const {
  if (!IsOnOpenMap(scriptedBattleId)) return Refuse("tf_invalid_battle_title", "tf_battle_event_closed");
  return CanStartBattle(scriptedBattleId, superteamIndex) ||
         Refuse("tf_dont_met_battle_conditions_title", "tf_dont_met_battle_conditions_body");
}

// --- the start

bool OutpostManager::StartPvEFight(Id scriptedBattleId, int32_t superteamIndex) {
  if (!CheckTeam(superteamIndex)) return false;
  const auto design = App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(scriptedBattleId);
  if (!design) {
    const LocalizationManager& texts = _profile.Services().texts;
    Helpers::QueueBasicPopup(T("tf_invalid_battle_title"),
                             texts.T("tf_invalid_battle_body", {{"battle", scriptedBattleId}}));
    return false;
  }
  const std::vector<Currency> cost = Helpers::GetBattleCost(*design, nullptr);
  if (!CheckEntry(scriptedBattleId, superteamIndex) || !CheckFunds(cost)) return false;

  const Json::Value body =
      Json::Value::Object({{"scriptedBattleID", scriptedBattleId}, {"superteamIndex", superteamIndex}});
  AddCost(body, "Cost", cost);
  SendStart("StartPvEBattle", body);
  AttackSuperTeamID = superteamIndex;
  return true;
}

void OutpostManager::SendStart(const char* action, const Json::Value& body) {
  SendStart(ServerBattleController, action, body, {this, &OutpostManager::StartBattleCallback},
            {this, &OutpostManager::OnStartRefused});
}

// A stored result is sent first, because the server ends the last battle when another one starts.
void OutpostManager::SendStart(const char* controller, const char* action, const Json::Value& body,
                               OnReply started, OnReply refused) {
  SendUnsentResult();
  _profile.SendProfileTransaction(controller, action, body, std::move(started), std::move(refused), true);
}

void OutpostManager::Enter(const Json::Value& battle) {
  CurrentBattleInstance = std::make_shared<BattleInstance>(battle, _profile.Services().design,
                                                           CharacterControllerType::PlayerCharacterController,
                                                           CharacterControllerType::AICharacterControllerV2);
  TurnBasedCombatReadyState::Begin(App(), CurrentBattleInstance);
  Events().TriggerEvent(StartBattleSuccessEventName);
}

void OutpostManager::StartBattleCallback(const Json::Value& result) {
  if (const Battle battle = GetBattleInstanceById(result["battleID"].Text())) {
    CurrentBattleInstance = battle;
    TurnBasedCombatReadyState::Begin(App(), battle);
  } else {
    LoggingManager::LogWarning("The server has started a battle that it has not described");
  }
  Events().TriggerEvent(StartBattleSuccessEventName);
}

void OutpostManager::OnStartRefused(const Json::Value& refusal) {
  Events().TriggerEvent(StartBattleFailEventName);
  std::string unmet;
  for (const Json::Value& requirement : refusal["requirements"].Elements())
    unmet += requirement["string"].Text() + ": " + requirement["value"].Text() + "\n";
  if (!unmet.empty()) {
    Helpers::QueueBasicPopup("Unable to Battle", unmet);
    Events().QueueEvent(StartBattleFailed);
  } else if (!App().GetOnlineTroubles().IsAskingToReconnect()) {
    Refuse("tf_no_battle_title", "tf_no_battle_body");
  }
}

// --- the result

Json::Value OutpostManager::KeepResult(const BattleModel& battleModel) const {
  BattleResultData& results = *battleModel.BattleResults();
  const BattleInstance& battle = *battleModel.CurrentBattleInstance();
  results.AttackerSuperTeamID = AttackSuperTeamID;
  results.AttackerPowerScore = battle.GetAttackersPower();
  results.DefenderPowerScore = battle.GetDefendersPower();
  const Json::Value body = Json::Value::Object(
      {{"battleInstanceID", battle.ID}, {"battleResults", results.Store()}, {"eventId", TournamentId()}});
  Preferences::SetString(UnsentResultKey(), Json::Writer::Write(body, false));
  const std::string scene = App().GetBattleManager().Stage()->EncounterTreatment().ReturnToMapCutscene();
  if (results.Conquered && !scene.empty()) Preferences::SetString(SceneAtHomeKey(), scene);
  Preferences::Save();
  return body;
}

void OutpostManager::FinishBattle(const BattleModel& battleModel) {
  Upload(KeepResult(battleModel));
  AttackSuperTeamID = -1;
  CurrentBattleInstance = nullptr;
}

std::string OutpostManager::UnsentResultKey() const {
  return "UnsentBattleResult_" + _profile.GetID();
}

// Null if there is none.
Json::Value OutpostManager::UnsentResult() const {
  try {
    return Json::Parser::Parse(Preferences::GetString(UnsentResultKey(), "null"));
  } catch (const Json::ParseException&) {
    return {};
  }
}

// Does nothing if the result of a later battle has replaced this one.
void OutpostManager::ForgetUnsentResult(const Json::Value& body) const {
  if (UnsentResult()["battleInstanceID"].View() != body["battleInstanceID"].View()) return;
  Preferences::Delete(UnsentResultKey());
  Preferences::Save();
}

void OutpostManager::Upload(const Json::Value& body) {
  const Profile::OnReply taken(this, [this, body](const Json::Value& result) {
    ForgetUnsentResult(body);
    FinishBattleCallback(body["battleInstanceID"].Text(), result);
  });
  const Profile::OnReply failed(this,
                                [this, body](const Json::Value& error) { OnUploadFailed(body, error); });
  _profile.SendProfileTransaction(ServerBattleController, "FinishBattle", body, taken, failed, true);
}

void OutpostManager::SendUnsentResult() {
  if (const Json::Value body = UnsentResult(); body.IsObject()) Upload(body);
}

std::string OutpostManager::SceneAtHomeKey() const {
  return "SceneAtHome_" + _profile.GetID();
}

std::string OutpostManager::SceneAtHome() const {
  return Preferences::GetString(SceneAtHomeKey());
}

void OutpostManager::ForgetSceneAtHome() const {
  Preferences::Delete(SceneAtHomeKey());
  Preferences::Save();
}

void OutpostManager::FinishBattleCallback(Id battleId, const Json::Value& result) {
  if (!IsBeingFought(battleId)) {
    BattleResultData late;
    ReadVerdict(result, "battleID", late);
    BattleKind::Of(late).OnLateVerdict();
    // The hub was open before this battle was won, so it has not seen a new level of the player. If the
    // player is in another battle now, the end of that one shows the new level.
    const auto celebrate = [this] {
      if (App().GetFTUEManager().IsFTUEComplete() && SceneAtHome().empty() && !IsInBattle())
        _profile.PerformPlayerLevelUp();
    };
    if (late.Conquered)
      SystemPopups::Queue({.title = T("battle_result_arrived_title"),
                           .body = T("battle_result_arrived_body"),
                           .okButton = T("tf_okay"),
                           .onClosed = {this, celebrate}});
    return;
  }
  const Ref<BattleModel> model = App().GetBattleManager().BattleModel();
  const Results results = model->BattleResults();
  ReadVerdict(result, "battleID", *results);
  results->AttackerPowerScore = result["AttackerPowerScore"].AsInt();
  results->DefenderPowerScore = result["DefenderPowerScore"].AsInt();
  BattleKind::Of(*results).OnVerdict(result, *results);
  TrackingManager::Current().FinishedBattle(*results, *model->CurrentBattleInstance(),
                                            model->CachedTrackingAIState,
                                            Helpers::RoundToInt(model->GetPlayerPrefsAnimationSpeed()));
  Events().QueueEvent(BattleFinishedEventName, results);
}

void OutpostManager::OnUploadFailed(const Json::Value& body, const Json::Value& error) {
  LoggingManager::LogWarning("Error while trying to call OutpostManager.FinishBattle. Error: " +
                             (error.IsObject() ? error["error"] : error).Text());
  if (!IsBeingFought(body["battleInstanceID"].Text())) {
    const bool isRefused = error["success"].IsBoolean();
    if (isRefused) ForgetUnsentResult(body);
    return;
  }
  if (App().GetOnlineTroubles().IsAskingToReconnect()) return;
  SystemPopups::Queue({.title = T("battle_result_unsent_title"),
                       .body = T("battle_result_unsent_body"),
                       .okButton = T("tf_retry_error_button"),
                       .cancelButton = T("battle_result_unsent_leave"),
                       .onOk = {this, [this, body] { Upload(body); }},
                       .onCancel = {this, &OutpostManager::LeaveWithoutResult},
                       .xButton = false,
                       .importance = PopupImportance::Error});
}

void OutpostManager::LeaveWithoutResult() {
  const Results results = App().GetBattleManager().BattleModel()->BattleResults();
  results->Conquered = false;
  results->ScriptedBattleID.clear();
  Events().QueueEvent(BattleFinishedEventName, results);
}

// --- sweeps

bool OutpostManager::AutoResolve(Id scriptedBattleId) {
  return Sweep("AutoResolveBattle", Json::Value::Object({{"battleInstanceID", scriptedBattleId}}), 1);
}

bool OutpostManager::MultiAutoResolve(Id scriptedBattleId, int32_t autoResolveCount) {
  const Json::Value body =
      Json::Value::Object({{"battleInstanceID", scriptedBattleId}, {"AutoResolveCount", autoResolveCount}});
  return Sweep("MultiAutoResolveBattle", body, autoResolveCount);
}

// The request contains the costs of a single sweep.
bool OutpostManager::Sweep(const char* action, const Json::Value& body, int32_t count) {
  const std::string id = body["battleInstanceID"].Text();
  const auto design = App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(id);
  if (!design) return Refuse("tf_no_battle_title", "tf_no_battle_body");
  if (!CheckFunds(Allowance::CostOfSweep(*design), count)) return false;
  AddCost(body, "Cost", Helpers::GetBattleCost(*design, nullptr));
  AddCost(body, "AutoResolveCost", Helpers::GetBattleAutoResolveCost(*design, nullptr));

  const Profile::OnReply swept(this, [this, count](const Json::Value& result) {
    const Results results = std::make_shared<BattleResultData>();
    ReadVerdict(result, "BattleID", *results);
    TrackingManager::Current().TrackAutoResolve(*results, count);
    Events().QueueEvent(AutoResolveEventName, results);
  });
  const Profile::OnReply failed(this, [this, id](const Json::Value&) {
    if (App().GetOnlineTroubles().IsAskingToReconnect()) return;
    Refuse("battle_sweep_refused_title", "battle_sweep_refused_body");
    GetCoolDownData(id);
  });
  _profile.SendProfileTransaction(ServerBattleController, action, body, swept, failed, true);
  CurrentBattleInstance = nullptr;
  return true;
}

void OutpostManager::LoadBattleReplay(Id battleReplayId) {
  const Profile::OnReply loaded(this, [this](const Json::Value& result) {
    Events().QueueEvent(BattleReplayLoadedEventName, result["Replay"].Text());
  });
  _profile.SendProfileTransaction(ServerBattleController, "LoadBattleReplay",
                                  Json::Value::Object({{"battleReplayId", battleReplayId}}), loaded,
                                  WhenRefused::Say(), true);
}

// --- for analytics

const BattleInstance* TrackingManager::GetBattleInstance() const {
  if (!_app) return nullptr;
  const OutpostManager& outposts = _app->GetProfile().OutpostManager();
  const OutpostManager::Battle& current = outposts.CurrentBattleInstance;
  return current && !current->ID.empty() ? outposts.GetBattleInstanceById(current->ID).get() : nullptr;
}
