#include "game/arena/PvPMatchManager.h"

#include <numeric>

#include "engine/device/Culture.h"
#include "game/analytics/TrackingManager.h"
#include "game/arena/BattleLogManager.h"
#include "game/arena/BonusPvPCharacterScheduleManager.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/PvPLadderPrototype.h"
#include "game/profile/ProfilePart.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "json/Converter.h"

namespace {

const ProfilePart<PvPMatchManager> match(
    {.make = [](Profile& profile) { return std::make_unique<PvPMatchManager>(profile); },
     .tearDown = &PvPMatchManager::Teardown});

constexpr const char *matchController = "PvPMatchController",
                     *boardController = "RollingLeaderboardController";

std::vector<Reward> RewardsIn(const Json::Value& list) {
  return Json::Converter::AsObjectList<Reward>(list, &Reward::FromJson);
}

Currency VictoryPoints(int32_t amount) {
  return {Currency::VictoryPoints, amount};
}

PvPMatchManager::Entry ReadEntry(const Json::Value& match, const DesignData& design) {
  const auto entry = std::make_shared<PvPMatchManager::PvPMatchEntry>();
  entry->cleared = match["cleared"].AsBoolean();
  entry->battleInstance = std::make_shared<BattleInstance>(match["battleInstance"], design,
                                                           CharacterControllerType::PlayerCharacterController,
                                                           CharacterControllerType::AICharacterControllerV2);
  entry->rewards = RewardsIn(match["rewards"]);
  entry->opponentTrophies = match["opponentTrophies"].AsInt();
  entry->rank = match["Rank"].AsInt();
  entry->bonusPoints = Json::Converter::AsIntList(match["bonusPoints"]);
  return entry;
}

PvPMatchManager::LeaderboardRank ReadRank(const Json::Value& row, const DesignData& design) {
  const Json::Value data = row["data"], heroes = data["Characters"];
  PvPMatchManager::LeaderboardRank place;
  if (!heroes.IsEmpty()) {
    place.CharacterLeader =
        std::make_shared<const CharacterInstance::SimpleCharacterInstance>(design, heroes[0]);
    place.CharacterLeaderProtoId = heroes[0]["ProtoID"].Text();
    place.CharacterRank = heroes[0]["Rank"].AsInt();
  }
  place.CharacterName = data["userName"].Text();
  place.CharacterLevel = data["Level"].AsInt();
  place.PlayerVp = VictoryPoints(row["score"].AsInt());
  place.LeaderboardPlayerRank = row["rank"].AsInt();
  place.LeagueName = data["leagueName"].Text();
  place.LeagueIcon = data["leagueIcon"].Text();
  place.UserId = data["userID"].Text();
  return place;
}

}  // namespace

PvPMatchManager& Profile::PvPMatchManager() {
  return match.Of(*this);
}

void PvPMatchManager::Teardown() {
  _hasLoadedData = false;
  _matchData.reset();
}

EventManager& PvPMatchManager::Events() const {
  return _profile.Services().app.GetEventManager();
}

std::string PvPMatchManager::T(const std::string& textId) const {
  return _profile.Services().texts.T(textId);
}

// --- an opponent

std::string PvPMatchManager::PvPMatchEntry::GetOpponentName() const {
  return battleInstance->DefenderUserName;
}

int32_t PvPMatchManager::PvPMatchEntry::GetOpponentLevel() const {
  return battleInstance->DefenderLevel;
}

std::string PvPMatchManager::PvPMatchEntry::CreateVpRangeStringFromMatchData() const {
  return VictoryPointRange(rewards, bonusPoints);
}

std::string VictoryPointRange(const std::vector<Reward>& rewards, const std::vector<int32_t>& bonusPoints) {
  const auto points = std::ranges::find(rewards, Currency::VictoryPointsProto, &Reward::ID);
  const int64_t amount = points == rewards.end() ? 0 : points->Amount;
  const int64_t low = amount == 0 && !bonusPoints.empty() ? bonusPoints.front() : amount;
  const int64_t high = std::accumulate(bonusPoints.begin(), bonusPoints.end(), amount);
  const std::string text = (low < 0 ? "" : "+") + Culture::Format(low);
  return high > low ? text + "-" + Culture::Format(high) : text;
}

// --- the tournaments

void PvPMatchManager::SetEventId(const std::string& eventId) {
  _currentEventId = eventId;
  _completionRewards.clear();
  if (_pvpRewards) _pvpRewards->clear();
  _playerRank = _playerLeague = 0;
  _matchData.emplace();
  _top100.clear();
}

void PvPMatchManager::GetUserPvpDataFromServer(Action<const Json::Value&> onReady, bool blocking,
                                               Action<> onRefused) {
  App().GetBonusPvPCharacterScheduleManager().GetBonusPvPCharacterSchedules();
  const Profile::OnReply arrived(this, [this, onReady](const Json::Value& result) {
    std::vector<Event> events;
    for (const auto& [id, record] : result.Members())
      events.push_back(PvPEventDataPrototype::Make(id, record, _profile.Services().design.protoDB));
    _eventData = std::move(events);
    onReady(result);
  });
  const auto refused = [this, onReady, blocking, onRefused](const Json::Value& reason) {
    const auto askAgain = [=, this] { GetUserPvpDataFromServer(onReady, blocking, onRefused); };
    onRefused();
    WhenRefused::Say({this, askAgain}).Run(reason, _profile.Services());
  };
  _profile.SendProfileTransaction("ProtoDBController", "GetAllPvPEventData",
                                  Json::Value::Object({{"category", "PvPEventData"}}), arrived,
                                  {this, refused}, blocking);
}

PvPMatchManager::Event PvPMatchManager::GetEventDataForProtoID(const std::string& protoId) const {
  if (!_eventData) {
    LoggingManager::LogError("Attempted to get protoID " + protoId + " but eventData is empty");
    return nullptr;
  }
  const auto found =
      std::ranges::find(*_eventData, protoId, [](const Event& event) { return event->ProtoID; });
  return found == _eventData->end() ? nullptr : *found;
}

PvPMatchManager::Event PvPMatchManager::GetEventDataForScheduleID(const std::string& scheduleId) const {
  if (!_eventData) {
    LoggingManager::LogError("Attempted to get scheduleID " + scheduleId + " but eventData is empty");
    return nullptr;
  }
  const auto found =
      std::ranges::find(*_eventData, scheduleId, [](const Event& event) { return event->scheduleId; });
  return found == _eventData->end() ? nullptr : *found;
}

std::string PvPMatchManager::GetArenaType(const std::string& eventId) const {
  const Event event = GetEventDataForProtoID(eventId);
  return event ? event->ArenaTypeAsString() : "";
}

// --- requests

void PvPMatchManager::Ask(const char* controller, const char* action, const Json::Value& body, Answer answer,
                          const char* refusal) {
  const auto askAgain = [=, this] { Ask(controller, action, body, answer, refusal); };
  _profile.SendProfileTransaction(controller, action, body, {this, answer},
                                  WhenRefused::Say({this, askAgain}, refusal), true);
}

Json::Value PvPMatchManager::EventBody() const {
  return Json::Value::Object({{"Dummy", 0}, {"eventId", _currentEventId}});
}

void PvPMatchManager::GetMatchData() {
  Ask(matchController, "GetMatchData", EventBody(), &PvPMatchManager::OnMatchData,
      "tf_pvp_matchmaking_error");
}

void PvPMatchManager::OnMatchData(const Json::Value& result) {
  if (result["matches"].IsEmpty()) {
    GetNewMatchData(false);
    _profile.ProfileData().SetVictoryPoints(0);
    Events().QueueEvent(ShowPvPInfoCardEvent);
  } else {
    Load(result);
    Events().QueueEvent(UpdateListMatchesName, result);
  }
}

std::string PvPMatchManager::GetRefreshCostId() const {
  const auto battle = Helpers::UseNewPvpCost()
                          ? Helpers::GetFirstScriptedBattleProtoFromPvpEventId(_currentEventId)
                          : nullptr;
  return battle ? Helpers::GetMachesRefreshCostId(*battle)
                : _profile.Services().config.pvpMatchListRefreshCost;
}

void PvPMatchManager::GetNewMatchData(bool checkCurrency) {
  const std::string costId = GetRefreshCostId();
  const std::vector<Currency> costs = _profile.GetCost(costId).value_or(std::vector<Currency>());
  if (checkCurrency && _profile.ProfileData().HasSeen(PvpFlagFirstTime) &&
      !_profile.OutpostManager().CheckFunds(costs)) {
    return;
  }
  const Json::Value body = EventBody();
  if (!costs.empty()) {
    body.SetItem("Cost", Profile::CostOf(costs));
    body.SetItem("costId", costId);
  }
  // The first list is free, and so is the next one after all opponents have been beaten.
  TrackingManager::Current().TrackRefreshPvp(checkCurrency ? costs : std::vector<Currency>());
  const auto refused = [this](const Json::Value& error) {
    if (!error.IsNull()) Helpers::QueueBasicPopup(T("tf_request_failed"), T("tf_pvp_matchmaking_error"));
  };
  _profile.SendProfileTransaction(matchController, "GetNewMatchList", body,
                                  {this, &PvPMatchManager::OnNewMatchData}, {this, refused}, true);
}

void PvPMatchManager::OnNewMatchData(const Json::Value& result) {
  Load(result);
  Events().QueueEvent(UpdateListMatchesName, result);
}

void PvPMatchManager::Load(const Json::Value& matches) {
  PvPMatchData& data = _matchData.emplace();
  data.streak = matches["streak"].AsInt();
  data.expires = matches["expires"].AsLong();
  data.rank = matches["rank"].AsInt();
  for (const Json::Value& match : matches["matches"].Elements())
    data.matchList.push_back(ReadEntry(match, _profile.Services().design));
  data.lastUpdated = ServerTime::Now;
  _hasLoadedData = true;
  if (!matches["trophyCount"].IsNull())
    _profile.ProfileData().SetVictoryPoints(matches["trophyCount"].AsLong());
  Events().QueueEvent(PvPMatchDataUpdatedEvent);
}

void PvPMatchManager::GetTop100() {
  Ask(boardController, "GetTop100", EventBody(), &PvPMatchManager::OnTop100);
}

void PvPMatchManager::OnTop100(const Json::Value& result) {
  _playerRank = result["playerRank"].AsInt();
  _playerLeague = result["playerLeague"].AsInt();
  _top100.clear();
  for (const Json::Value& row : result["top100"].Elements())
    _top100.push_back(ReadRank(row, _profile.Services().design));
  Events().QueueEvent(UpdateListMatchesName, result);
}

void PvPMatchManager::GetBattleLog() {
  Ask(matchController, "GetBattleLogData", Json::Value::Object({{"eventId", _currentEventId}}),
      &PvPMatchManager::OnBattleLog);
}

void PvPMatchManager::OnBattleLog(const Json::Value& result) {
  _profile.BattleLogManager().Load(result);
  Events().QueueEvent(UpdateBattleLog, result);
}

std::vector<ArenaLadderEntry> PvPMatchManager::Ladder() const {
  const Event event = GetEventDataForProtoID(_currentEventId);
  const auto ladder =
      event ? _profile.Services().design.protoDB.GetPrototype<PvPLadderPrototype>(event->ladderId) : nullptr;
  return ladder ? ladder->ArenaLadderData.LadderEntries() : std::vector<ArenaLadderEntry>();
}

void PvPMatchManager::GetRewards() {
  const Json::Value tables = Json::Value::Array();
  for (const ArenaLadderEntry& league : Ladder()) tables.Append(league.RewardLootTable);
  Ask(boardController, "GetPvPRewardsAndUpdateUserPosition",
      Json::Value::Object({{"lootTables", tables}, {"eventId", _currentEventId}}),
      &PvPMatchManager::OnRewards);
}

void PvPMatchManager::OnRewards(const Json::Value& result) {
  _playerRank = result["playerRank"].AsInt();
  _playerLeague = result["playerLeague"].AsInt();
  _profile.ProfileData().SetVictoryPoints(result["playerScore"].AsLong());

  const std::vector<ArenaLadderEntry> ladder = Ladder();
  const Json::Value lists = result["rewardList"];
  std::vector<PvpRewards>& leagues = _pvpRewards.emplace();
  for (int32_t i = 0; i < std::min<int32_t>(lists.Size(), std::ssize(ladder)); ++i) {
    leagues.insert(leagues.begin(),
                   {i, ladder[i].Title, ladder[i].Icon, VictoryPoints(ladder[i].TrophyRequirement),
                    ladder[i].PlayerLimit, RewardsIn(lists[i])});
  }
  _completionRewards = RewardsIn(result["completionReward"]);
  Events().QueueEvent(UpdateListMatchesName, result);
}

// --- battles

PvPMatchManager::Entry PvPMatchManager::GetPvPMatchByBattleId(std::string_view battleId) const {
  if (!_matchData) return nullptr;
  const auto found = std::ranges::find_if(
      _matchData->matchList, [&](const Entry& match) { return match->battleInstance->ID == battleId; });
  return found == _matchData->matchList.end() ? nullptr : *found;
}

bool PvPMatchManager::StartMatchBattle(int32_t superteamIndex, const std::string& battleId) {
  const Entry match = GetPvPMatchByBattleId(battleId);
  const BattleInstance* battle = match ? match->battleInstance.get() : nullptr;
  const auto costIdOf = [battle](const ScriptedBattlePrototype& design) {
    return Helpers::GetBattleCostId(design, battle);
  };
  return StartBattle(matchController, "StartBattle", battle, superteamIndex, costIdOf);
}

bool PvPMatchManager::StartBattle(const char* controller, const char* action, const BattleInstance* battle,
                                  int32_t superteamIndex, const CostIdOf& costIdOf) {
  OutpostManager& outposts = _profile.OutpostManager();
  const ProtoDBManager& records = _profile.Services().design.protoDB;
  const auto design =
      battle ? records.GetPrototype<ScriptedBattlePrototype>(battle->ScriptedBattle) : nullptr;
  if (!design || !outposts.CanStartBattle(battle->ScriptedBattle, superteamIndex)) {
    return outposts.Refuse("tf_dont_met_battle_conditions_title", "tf_dont_met_battle_conditions_body");
  }
  const std::string costId = costIdOf(*design);
  const std::vector<Currency> costs = _profile.GetCost(costId).value_or(std::vector<Currency>());
  if (!outposts.CheckFunds(costs)) return false;

  const Json::Value body = Json::Value::Object({{"battleInstanceId", battle->ID},
                                                {"superteamIndex", superteamIndex},
                                                {"eventId", _currentEventId},
                                                {"costId", costId}});
  if (!costs.empty()) body.SetItem("Cost", Profile::CostOf(costs));
  outposts.SendStart(controller, action, body, {this, &PvPMatchManager::OnStartBattleSuccess},
                     {&outposts, &OutpostManager::OnStartRefused});
  outposts.AttackSuperTeamID = superteamIndex;
  return true;
}

void PvPMatchManager::OnStartBattleSuccess(const Json::Value& result) {
  _profile.OutpostManager().Enter(result["battleInstance"]);
}
