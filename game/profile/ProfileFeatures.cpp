// Transactions of small features that have no manager of their own.
#include "engine/device/Device.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/CostManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/Profile.h"
#include "game/profile/RemoteProfile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/shell/BaseApp.h"

namespace {

Json::Value NodeOf(const std::string& battleId, const std::string& nodeId, const std::string& mapId) {
  return Json::Value::Object({{"battleId", battleId}, {"nodeId", nodeId}, {"mapId", mapId}});
}

}  // namespace

void Profile::ResetProfileOnServer() {
  const OnReply failed(this, [this](const Json::Value&) {
    _services.askToRetry("tf_cant_reset_profile", {this, &Profile::ResetProfileOnServer});
  });
  const OnReply reset(this, [this](const Json::Value&) { _services.app.Relaunch(); });
  SendProfileTransaction(ServerProfileController, "ResetProfile", {}, reset, failed);
}

void Profile::PerformTollanIDLogin(const TollanIDInfo& info, Action<> success, Action<> failure) {
  const Json::Value body = Json::Value::Object(
      {{"email", info.email}, {"password", info.password}, {"optIn", info.optIn}, {"ageIn", info.age}});
  SendProfileTransaction(
      ServerProfileController, "TollanIDLogin", body, [success](const Json::Value&) { success(); },
      [failure](const Json::Value&) { failure(); }, true);
}

void Profile::PerformTollanIDSignUp(const TollanIDInfo& info, Action<> success, OnError failure) {
  const Json::Value body = Json::Value::Object(
      {{"email", info.email}, {"password", info.password}, {"optIn", info.optIn}, {"age", info.age}});
  SendWrapped(
      ServerProfileController, "TollanIDSignUp", body, [success](const Json::Value&) { success(); },
      std::move(failure));
}

void Profile::CustomerService(const CustomerServiceTicket& ticket, OnReply success, OnReply failure) {
  std::string issue = ticket.issue;
  std::erase(issue, '\n');
  const Json::Value body = Json::Value::Object({{"email", ticket.email},
                                                {"language", ticket.language},
                                                {"deviceType", ticket.deviceType},
                                                {"deviceSpecific", ticket.deviceSpecificTypeID},
                                                {"deviceVariant", ticket.deviceVariant},
                                                {"osversion", Device::OperatingSystem()},
                                                {"accountID", ticket.userID},
                                                {"subject", ticket.subject},
                                                {"issue", issue},
                                                {"issueType", ticket.issueType},
                                                {"country", ticket.country},
                                                {"clientVersion", ticket.clientVersion}});
  LoggingManager::Log("CustomerService: a ticket is sent");
  SendProfileTransaction(ServerProfileController, "CustomerService", body, std::move(success),
                         std::move(failure), true);
}

void Profile::PerformHarvestPveNode(const std::string& battleId, const std::string& nodeId,
                                    const std::string& mapId, OnReply success, OnReply failure) {
  SendProfileTransaction("BattleController", "HarvestPveRewards", NodeOf(battleId, nodeId, mapId),
                         std::move(success), std::move(failure), true);
}

void Profile::PerformGetPveNodeState(const std::string& battleId, const std::string& nodeId,
                                     const std::string& mapId, OnReply success, OnReply failure) {
  SendProfileTransaction("BattleController", "GetPveNodeState", NodeOf(battleId, nodeId, mapId),
                         std::move(success), std::move(failure), true);
}

void Profile::PerformCreateDynamicExperiment(const std::string& experimentId, int32_t variantCount,
                                             OnReply success, OnReply failure) {
  SendProfileTransaction(
      "ExperimentController", "CreateDynamicExperiment",
      Json::Value::Object({{"experimentId", experimentId}, {"variantCount", variantCount}}),
      std::move(success), std::move(failure), true);
}

void ExperimentManager::RequestCurrentVariantForExperimentDynamic(Profile& profile, const std::string& name,
                                                                  int32_t variantCount,
                                                                  Action<int32_t> callback) {
  if (std::ranges::find(_experiments, name, &Experiment::Name) != _experiments.end()) {
    return callback(GetCurrentVariantForExperiment(name));
  }
  // By now, the profile has loaded the variant from the reply.
  const Profile::OnReply created(
      this, [this, name, callback](const Json::Value&) { callback(GetCurrentVariantForExperiment(name)); });
  profile.PerformCreateDynamicExperiment(name, variantCount, created);
}

// --- the hub

void Profile::UnlockSkyholmRoom(const std::string& roomName, const std::vector<Currency>& costs,
                                OnReply success, OnError failure) {
  const Json::Value body = Json::Value::Object({{"RoomName", roomName}});
  if (!costs.empty()) body.SetItem("Cost", CostOf(costs));
  SendWrapped(ServerSkyholmController, "UnlockRoom", body, std::move(success), std::move(failure));
}

void Profile::GetSkyholmInfo() {
  const OnReply received(
      this, [this, now = ServerTime::Now](const Json::Value& result) { OnGetSkyholmInfo(result, now); });
  const int32_t letters = _services.config.inboxSettings.messageLoadLimit;
  SendProfileTransaction(ServerSkyholmController, "OnReturnToSkyholm",
                         Json::Value::Object({{"limit", letters}}), received, WhenRefused::Note(), true);
}

void Profile::OnGetSkyholmInfo(const Json::Value& result, int64_t askedAt) {
  if (!result["success"].AsBoolean()) {
    return LoggingManager::LogWarning("Unable to Get SkyholmInfo: " + result["error"].Text());
  }
  _services.escrow.StoreRefundables(result["escrowRefundables"]);
  _events.TriggerEvent(SkyholmInfo::Received, {result, askedAt});
}

void Profile::GetDailySpinRewards(const CostManager::Cost& cost, OnReply success, OnError failure) {
  SendWrapped(ServerDailySpinController, "SpinRewards",
              Json::Value::Object({{"Cost", CostOf(cost.AsList())}}), std::move(success), std::move(failure));
}

void Profile::GetDailySpinInfo(OnReply success, OnError failure) {
  SendWrapped(ServerDailySpinController, "GetDailySpinInfo", {}, std::move(success), std::move(failure));
}

void Profile::GetSurvivalModeInfo(OnReply success, OnError failure) {
  SendWrapped(SurvivalModeController, "GetSurvivalModeInfo", {}, std::move(success), std::move(failure));
}

// --- other players

void Profile::Inspect(const char* action, const Json::Value& body, const OnInspected& success,
                      const OnReply& failure) {
  const std::string userId = body["OtherUserID"].Text();
  const OnReply replied(this, [this, userId, success, failure](const Json::Value& result) {
    if (!success) return;
    const auto other = std::make_shared<RemoteProfile>(_events, _services.design);
    other->Load(result, userId);
    success(other);
  });
  SendProfileTransaction(ServerProfileController, action, body, replied, failure, true);
}

void Profile::PerformInspectProfile(const std::string& otherUserId, OnInspected success, OnReply failure) {
  Inspect("InspectProfile", Json::Value::Object({{"OtherUserID", otherUserId}}), success, failure);
}

void Profile::PerformInspectPvPProfile(const std::string& eventId, const std::string& otherUserId,
                                       OnInspected success, OnReply failure) {
  Inspect("InspectPvPProfile", Json::Value::Object({{"OtherUserID", otherUserId}, {"eventId", eventId}}),
          success, failure);
}
