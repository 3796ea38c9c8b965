#include "game/survival/SurvivalModeManager.h"

#include "game/analytics/TrackingManager.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamInstance.h"
#include "game/survival/SurvivalRewardsManager.h"
#include "json/Converter.h"

static const Managed<SurvivalModeManager> managed({.setUp = &SurvivalModeManager::Setup,
                                                   .tearDown = &SurvivalModeManager::Teardown});

SurvivalModeManager& OstrelApp::GetSurvivalModeManager() const {
  return managed.Of(*this);
}

namespace {

CharacterStatusMap StatusesFrom(const Json::Value& record) {
  CharacterStatusMap statuses;
  for (const auto& [id, status] : record.Members())
    statuses[std::string(id)] = CharacterStatusData::FromJson(status);
  return statuses;
}

std::shared_ptr<BattleResultData> ResultFrom(const Json::Value& record) {
  auto result = std::make_shared<BattleResultData>();
  result->Conquered = record["Conquered"].AsBoolean();
  result->ScriptedBattleID = record["ScriptedBattleID"].Text();
  result->IsSurvivalMode = record["IsSurvivalMode"].AsBoolean();
  result->AttackerVictoryPointGain = record["AttackerVictoryPointGain"].AsInt();
  result->BattleID = record["BattleID"].Text();
  for (const Json::Value& reward : record["Rewards"].Elements())
    result->Rewards.push_back(Reward::FromJson(reward));
  result->AttackerCharacterStatus = StatusesFrom(record["attackCharacterStatus"]);
  result->DefenderCharacterStatus = StatusesFrom(record["defendCharacterStatus"]);
  return result;
}

constexpr int64_t secondsBetweenTries = 30;

size_t TeamSize() {
  return std::clamp<int32_t>(App().GetGlobalConfig().survivalModeMaxTeamSize, 1,
                             SuperteamInstance::CharactersPerSuperteam);
}

}  // namespace

// --- the threats

std::shared_ptr<const ThreatNodePrototype> SurvivalModeManager::ThreatNode::PrototypeNode() const {
  return App().GetProtoDB().GetPrototype<ThreatNodePrototype>(NodeProtoId);
}

const ThreatNodePrototype::Threat* SurvivalModeManager::ThreatNode::PrototypeThreat() const {
  const auto node = PrototypeNode();
  return node ? node->GetThreatById(ThreatId) : nullptr;
}

const SurvivalModeManager::ThreatNode* SurvivalModeManager::GetNodeByIndex(int32_t index) const {
  return index >= 0 && index < TotalNodes() ? &_nodes[index] : nullptr;
}

int64_t SurvivalModeManager::TimeRemaining() const {
  return std::max<int64_t>(NextRolloverTime - ServerTime::Now, 0);
}

int32_t SurvivalModeManager::SpecialTiersCleared() const {
  int32_t special = 0;
  for (int32_t tier = 1; tier <= NumNodesCleared; ++tier)
    special += app->GetSurvivalRewardsManager().IsTierSpecial(tier);
  return special;
}

// --- the team

const CharacterStatusData* SurvivalModeManager::SurvivalModePlayerData::TryGetCharacterStatus(
    std::string_view characterId) const {
  return playersCharacterStatusData.contains(characterId) ? &playersCharacterStatusData.at(characterId)
                                                          : nullptr;
}

void SurvivalModeManager::SurvivalModePlayerData::UpdateFromJson(const Json::Value& record) {
  ServerTeam.clear();
  for (const Json::Value& hero : record["team"].Elements()) ServerTeam.push_back(hero.Text());
  SuperteamInstance::KeepPlaces(ServerTeam, App().GetGlobalConfig().PlacesInTeam());
  ServerTeam.resize(std::max(ServerTeam.size(), TeamSize()));
  if (!LockLocalTeam) LocallyModifiedTeam = ServerTeam;
  playersCharacterStatusData = StatusesFrom(record["allCharacters"]);
}

bool SurvivalModeManager::SurvivalModePlayerData::AddCharacterToTeamLocally(const std::string& characterId,
                                                                            int32_t teamPosition) {
  Team& team = LocallyModifiedTeam;
  const auto current = std::ranges::find(team, characterId);
  auto place = team.end();
  if (teamPosition < 0) {
    place = current == team.end() ? std::ranges::find(team, "") : current;
  } else if (teamPosition < static_cast<int32_t>(std::min(TeamSize(), team.size()))) {
    place = team.begin() + teamPosition;
  }
  if (place == team.end() || (current != team.end() && current != place)) return false;
  *place = characterId;
  return true;
}

bool SurvivalModeManager::SurvivalModePlayerData::RemoveCharacterFromTeamLocally(
    const std::string& characterId) {
  const auto place = std::ranges::find(LocallyModifiedTeam, characterId);
  if (characterId.empty() || place == LocallyModifiedTeam.end()) return false;
  place->clear();
  return true;
}

// --- the day

void SurvivalModeManager::Setup(OstrelApp& hostApp) {
  app = &hostApp;
  _dataLoaded = _isFetchingData = false;
}

void SurvivalModeManager::Teardown() {
  _dayEnds.Cancel();
}

// Announces each end only once, even if the server is slow to begin the new day. During a battle this waits,
// because a request for the new day would make the server count the battle as given up.
void SurvivalModeManager::OnDayEnded() {
  if (app->GetProfile().OutpostManager().IsInBattle())
    return _dayEnds.At(NextRolloverTime, {this, &SurvivalModeManager::OnDayEnded});
  if (std::exchange(_toldRollover, NextRolloverTime) != NextRolloverTime)
    app->GetEventManager().QueueEvent(SurvivalModeRolledOverMessage);
  RefetchData();
}

// --- replies

void SurvivalModeManager::RefetchData(Action<> onFetched) {
  if (onFetched) _onFetched = std::move(onFetched);
  if (std::exchange(_isFetchingData, true)) return;
  app->GetProfile().GetSurvivalModeInfo(
      {this, &SurvivalModeManager::PopulateData},
      {this, [this](const std::string& error) {
         LoggingManager::LogWarning("Survival mode: " + error);
         _isFetchingData = false;
         const int64_t nextTry = ServerTime::Now + secondsBetweenTries;
         _dayEnds.At(std::max(NextRolloverTime, nextTry), {this, &SurvivalModeManager::OnDayEnded});
       }});
}

void SurvivalModeManager::PopulateData(const Json::Value& result) {
  _isFetchingData = false;
  _dataLoaded = !result["userData"].IsEmpty();
  UpdateSurvivalModeData(result["userData"]);
  if (!_dataLoaded) LoggingManager::LogError("Failed to fetch REDA data.");
  std::exchange(_onFetched, {})();
}

void SurvivalModeManager::UpdateSurvivalModeData(const Json::Value& record) {
  const bool isFirst = std::exchange(NextRolloverTime, record["nextRolloverTime"].AsLong()) <= 0;
  NumNodesCleared = record["numNodesCleared"].AsInt();
  const bool wasComplete = std::exchange(SurvivalModeComplete, record["survivalModeComplete"].AsBoolean());
  EngagedNode = record["engagedNode"].AsInt();
  NumResetsMade = record["numResetsMade"].AsInt();
  NextResetCost = CostManager::Cost(record["nextResetCost"]);
  const Json::Value active = record["activeBattle"];
  ActiveBattleExists = !active.IsNull();
  ActiveBattleRewardsTier = record["activeBattleRewardsTier"].AsInt();
  ActiveBattleStartedPreRollover =
      ActiveBattleExists && record["lastRegeneratedThreats"].AsLong() >= active["StartedAt"].AsLong();

  _nodes.clear();
  for (const Json::Value& node : record["nodes"].Elements()) {
    _nodes.push_back({node["nodeProtoId"].Text(), node["threatId"].Text(), node["cleared"].AsBoolean(),
                      node["battleInstance"]});
  }
  _abandonedBattleResults.clear();
  for (const auto& [id, result] : record["abandonedBattleResults"].Members())
    _abandonedBattleResults.push_back(ResultFrom(result));
  PlayerData.UpdateFromJson(record["playerData"]);
  EventManager& events = app->GetEventManager();
  events.QueueEvent(SurvivalModeUserDataUpdatedMessage);
  if (!isFirst && wasComplete != SurvivalModeComplete)
    events.QueueEvent(SurvivalModeComplete ? SurvivalModeClosedMessage : SurvivalModeOpenedMessage);
  NextRolloverTime > 0 ? _dayEnds.At(NextRolloverTime, {this, &SurvivalModeManager::OnDayEnded})
                       : _dayEnds.Cancel();
}

// --- requests

void SurvivalModeManager::Send(const char* action, Json::Value body, Action<const Json::Value&> success,
                               Action<const Json::Value&> failure, bool blocking) const {
  app->GetProfile().SendProfileTransaction(Profile::SurvivalModeController, action, std::move(body),
                                           std::move(success), std::move(failure), blocking);
}

void SurvivalModeManager::FlushTeam(Action<bool> onComplete, bool blocking) {
  const Json::Value team = Json::Value::Array();
  for (const std::string& hero : PlayerData.LocallyModifiedTeam) team.Append(hero);
  const auto answered = [this, onComplete, sent = PlayerData.LocallyModifiedTeam](const Json::Value&) {
    PlayerData.ServerTeam = sent;
    onComplete(true);
  };
  Send("UpdateTeam", Json::Value::Object({{"team", team}}), {this, answered},
       {this, [onComplete](const Json::Value&) { onComplete(false); }}, blocking);
}

void SurvivalModeManager::StartBattle(int32_t nodeIndex, Action<StartBattleResultCode> onComplete) {
  const Action<const Json::Value&> answered(this, [this, nodeIndex, onComplete](const Json::Value& result) {
    OnStartAnswered(nodeIndex, result, onComplete);
  });
  const auto failed = [this, answered, onComplete](const Json::Value& refusal) {
    if (!refusal.IsNull()) return answered(refusal);
    LoggingManager::LogWarning("Start survival battle transaction failed.");
    app->GetEventManager().TriggerEvent(OutpostManager::StartBattleFailEventName);
    onComplete(StartBattleResultCode::TransactionFailure);
  };
  // The server knows threats only by their index, so it also gets the day that is on the screen.
  app->GetProfile().OutpostManager().SendStart(
      Profile::SurvivalModeController, "StartBattle",
      Json::Value::Object({{"nodeIndex", nodeIndex}, {"nextRolloverTime", NextRolloverTime}}), answered,
      {this, failed});
}

// If the reply contains no battle, none has begun, even if the reply reports success.
void SurvivalModeManager::OnStartAnswered(int32_t nodeIndex, const Json::Value& result,
                                          const Action<StartBattleResultCode>& onComplete) {
  auto code = Json::Converter::AsEnum<StartBattleResultCode>(result["startBattleResultCode"]);
  if (code == StartBattleResultCode::Success && !result["battleInstance"].IsObject())
    code = StartBattleResultCode::BattleCouldNotBeStarted;
  if (code != StartBattleResultCode::Success) {
    LoggingManager::LogWarning("Start survival mode battle for node " + std::to_string(nodeIndex) +
                               " returned " + std::string(Json::NameOf(code)) + ": \"" +
                               result["error"].Text() + "\"");
    app->GetEventManager().TriggerEvent(OutpostManager::StartBattleFailEventName);
    return onComplete(code);
  }
  app->GetProfile().OutpostManager().Enter(result["battleInstance"]);
  onComplete(code);
}

// A battle that was won only after the end of its day counts for neither day. The summary is tracked before
// the new data arrives, so this already adds the wounds.
void SurvivalModeManager::OnBattleFinished(const BattleResultData& results) {
  LastBattleIsOfToday = TimeRemaining() > 0;
  if (LastBattleIsOfToday) {
    NumNodesCleared += results.Conquered ? 1 : 0;
    for (const auto& [hero, status] : results.AttackerCharacterStatus)
      PlayerData.playersCharacterStatusData[hero] = status;
  }
  RefetchData();
}

void SurvivalModeManager::PerformPaidReset(Action<bool> onComplete, bool blocking) {
  const auto answered = [this, onComplete, resetNumber = NumResetsMade + 1, cost = NextResetCost.AsList(),
                         timeRemaining = TimeRemaining()](const Json::Value& result) {
    if (!result["userData"].IsObject()) return onComplete(false);
    UpdateSurvivalModeData(result["userData"]);
    TrackingManager::Current().TrackSurvivalModePaidReset(resetNumber, cost, timeRemaining);
    app->GetEventManager().QueueEvent(SurvivalModePaidResetHappenedMessage);
    onComplete(true);
  };
  app->GetProfile().OutpostManager().SendUnsentResult();  // the day cannot be reset during an open battle
  Send("PerformPaidReset",
       Json::Value::Object({{"numResetsMade", NumResetsMade}, {"nextRolloverTime", NextRolloverTime}}),
       {this, answered}, {this, [onComplete](const Json::Value&) { onComplete(false); }}, blocking);
}

std::shared_ptr<BattleResultData> SurvivalModeManager::PopNextAbandonedBattleResults() {
  if (_abandonedBattleResults.empty()) return nullptr;
  const std::shared_ptr<BattleResultData> result = _abandonedBattleResults.front();
  _abandonedBattleResults.pop_front();
  Send("ConsumeAbandonedBattles", Json::Value::Object({{"ids", Json::Value::Array({result->BattleID})}}), {},
       {}, false);
  return result;
}

void SurvivalModeManager::TrackBattle(const BattleResultData& results, bool abandoned) const {
  TrackingManager::SurvivalRun run{.nodesCleared = NumNodesCleared, .team = PlayerData.LocallyModifiedTeam};
  for (const auto& [hero, status] : PlayerData.playersCharacterStatusData) {
    if (status.IsDead()) run.dead.push_back(hero);
  }
  TrackingManager::Current().TrackSurvivalBattle(results, abandoned, run);
}
