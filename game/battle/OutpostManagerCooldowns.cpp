// How often a battle, or the battles of a map set, have been fought today, and paying for more.
#include "game/analytics/TrackingManager.h"
#include "game/battle/OutpostManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/system/OnlineTroubles.h"
#include "json/Converter.h"

namespace {

OutpostManager::CoolDownData ReadCooldown(const Json::Value& record) {
  return {record["BattleInstanceID"].Text(), record["RefreshCount"].AsInt(), record["BattleFought"].AsInt()};
}

OutpostManager::MapCoolDownData ReadMapCooldown(const Json::Value& record) {
  return {record["MapSetId"].Text(), record["DailyBattlesFought"].AsInt(), record["CooldownEndTime"].AsLong(),
          record["ResetCount"].AsInt()};
}

bool IsLineLost() {
  return App().GetOnlineTroubles().IsAskingToReconnect();
}

}  // namespace

// --- asking

// False if it has been asked for already.
bool OutpostManager::MarkInFlight(Id id) {
  if (std::ranges::count(_inFlight, id) > 0) return false;
  _inFlight.push_back(id);
  return true;
}

// Whatever the outcome, the ids can be asked for again afterwards.
void OutpostManager::Ask(const char* action, const Json::Value& body,
                         void (OutpostManager::*answered)(const Json::Value&),
                         const std::vector<std::string>& inFlight) {
  const Profile::OnReply landed(this, [this, inFlight](const Json::Value&) {
    for (const std::string& id : inFlight) std::erase(_inFlight, id);
  });
  const Profile::OnReply replied(this, [this, landed, answered](const Json::Value& result) {
    landed(result);
    (this->*answered)(result);
  });
  const Profile::OnReply refused(this, [this, landed](const Json::Value& reason) {
    landed(reason);
    Events().TriggerEvent(CoolDownRefusedEventName);
  });
  _profile.SendProfileTransaction(ServerBattleController, action, body, replied, refused);
}

void OutpostManager::GetCoolDownData(Id scriptedBattleId) {
  if (!MarkInFlight(scriptedBattleId)) return;
  Ask("GetCooldownData", Json::Value::Object({{"battleInstanceID", scriptedBattleId}}),
      &OutpostManager::CoolDownDataCallback, {scriptedBattleId});
}

void OutpostManager::GetCoolDownDataForBattles(const std::vector<std::string>& battleIds) {
  const Json::Value body = Json::Value::Object({{"battles", Json::Value()}}), ids = Json::Value::Array();
  for (const std::string& id : battleIds) ids.Append(id);
  if (!ids.IsEmpty()) body.SetItem("battleInstanceIDs", ids);
  Ask("GetCooldownDataForBattles", body, &OutpostManager::CoolDownBattlesDataCallback, {});
}

void OutpostManager::GetMapCoolDownData(Id mapSetId) {
  if (!MarkInFlight(mapSetId)) return;
  Ask("GetMapCooldownData", Json::Value::Object({{"mapSetId", mapSetId}}),
      &OutpostManager::MapCoolDownDataCallback, {mapSetId});
}

// Each id keeps its index. The place of an id that is already in flight stays empty.
void OutpostManager::GetMapCoolDownDataForBattles(const std::vector<std::string>& mapSetIds) {
  const Json::Value ids = Json::Value::Array();
  std::vector<std::string> asked;
  for (int32_t place = 0; place < std::ssize(mapSetIds); ++place) {
    if (!MarkInFlight(mapSetIds[place])) continue;
    while (ids.Size() < place) ids.Append({});
    ids.Append(asked.emplace_back(mapSetIds[place]));
  }
  Ask("GetMapCooldownDataForBattles",
      Json::Value::Object({{"mapSetIds", asked.empty() ? Json::Value() : ids}}),
      &OutpostManager::MapCoolDownBattlesDataCallback, asked);
}

void OutpostManager::CoolDownDataCallback(const Json::Value& result) {
  Events().TriggerEvent(CoolDownDataEventName, ReadCooldown(result));
}

void OutpostManager::CoolDownBattlesDataCallback(const Json::Value& result) {
  Events().TriggerEvent(ListCoolDownDataEventName,
                        Json::Converter::AsObjectList<CoolDownData>(result, ReadCooldown));
}

void OutpostManager::MapCoolDownDataCallback(const Json::Value& result) {
  Events().TriggerEvent(MapCoolDownDataEventName, ReadMapCooldown(result));
}

void OutpostManager::MapCoolDownBattlesDataCallback(const Json::Value& result) {
  Events().TriggerEvent(ListMapCoolDownDataEventName,
                        Json::Converter::AsObjectList<MapCoolDownData>(result, ReadMapCooldown));
}

// --- paying

void OutpostManager::RefreshBattle(Id scriptedBattleId, const Currency& cost) {
  const Profile::OnReply failed(this, [this](const Json::Value&) {
    if (!IsLineLost()) Refuse("tf_refresh_failed_title", "tf_refresh_failed_body");
  });
  const Profile::OnReply replied(this, [this](const Json::Value& result) {
    TrackingManager::Current().TrackHeroicBattleRefresh(result);
    CoolDownDataCallback(result);
  });
  const Json::Value body =
      Json::Value::Object({{"battleInstanceID", scriptedBattleId}, {"Cost", Profile::CostOf({cost})}});
  _profile.SendProfileTransaction(ServerBattleController, "RefreshBattle", body, replied, failed);
}

void OutpostManager::RefreshMap(Id mapSetId, const Currency& cost) {
  PayForMap("RefreshMap", mapSetId, cost, RefreshMapTransactionCompleteEventName, "tf_refresh_failed_title",
            "tf_refresh_failed_body");
}

void OutpostManager::ResetMapBattleCount(Id mapSetId, const Currency& cost) {
  PayForMap("ResetMapBattleCount", mapSetId, cost, ResetMapBattleCountTransactionCompleteEventName,
            "tf_map_reset_failed_title", "tf_map_reset_failed_body");
}

void OutpostManager::PayForMap(const char* action, Id mapSetId, const Currency& cost,
                               EventName<bool> complete, Id refusalTitleId, Id refusalBodyId) {
  const Profile::OnReply replied(this, [=, this](const Json::Value& result) {
    Events().QueueEvent(complete, true);
    MapCoolDownDataCallback(result);
  });
  const Profile::OnReply failed(this, [=, this](const Json::Value&) {
    Events().QueueEvent(complete, false);
    if (!IsLineLost()) Refuse(refusalTitleId, refusalBodyId);
  });
  const Json::Value body = Json::Value::Object({{"mapSetId", mapSetId}, {"Cost", Profile::CostOf({cost})}});
  _profile.SendProfileTransaction(ServerBattleController, action, body, replied, failed);
}
