#include "game/profile/EscrowManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/ArenaManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/profile/Profile.h"
#include "json/Converter.h"

EscrowManager::EscrowEntry::EscrowEntry(const Json::Value& record)
    : ID(record["id"].Text()),
      Type(Json::Converter::AsEnum<EscrowEntryType>(record["type"])),
      State(Json::Converter::AsEnum<EscrowEntryState>(record["state"])),
      Funds(Json::Converter::AsObjectDictionary<int32_t>(record["funds"], &Json::Value::AsInt)),
      Timestamp(record["timestamp"].AsLong()),
      Custom(record["custom"]) {}

void EscrowManager::Setup(Profile& profile, EventManager& events) {
  _profile = &profile;
  _events = &events;
  const auto prepare = [this](const Ref<BattleModel>& model) { _starting = model; };
  const auto start = [this] {
    if (const Ref<BattleModel> model = std::exchange(_starting, nullptr)) StartEncounter(model);
  };
  _heard.On(events, ArenaManager::StartEncounterEvent, {this, prepare});
  _heard.On(events, BattleWords::CombatFinishedTransitionEvent, {this, start});
}

void EscrowManager::Teardown() {
  _heard.End();
  _events = nullptr;
  // Requests under way will not be answered any more, and after a restart, there may be another player.
  _claims.clear();
  _fetchDataCallbacks.clear();
  _refundableEntries.clear();
  _numRefundables = 0;
  _isFetchingData = _dataLoaded = false;
}

// --- encounters

void EscrowManager::StartEncounter(const Ref<BattleModel>& model) {
  const std::string battleId = model->CurrentBattleInstance()->ID;
  const int32_t encounterIndex = model->CurrentEncounter;
  const auto failed = [battleId, encounterIndex](const Json::Value& error) {
    const std::string text = "EscrowManager:  Start encounter " + std::to_string(encounterIndex) +
                             " for battle " + battleId + " transaction failed";
    if (error.IsEmpty()) return LoggingManager::LogWarning(text + " [Network Error].");
    LoggingManager::LogError(text + ".");
  };
  _profile->SendProfileTransaction(
      ServerController, "StartEncounter",
      Json::Value::Object({{"battleId", battleId}, {"encounterIndex", encounterIndex}}), {}, failed);
}

// --- what can be claimed

void EscrowManager::StoreRefundables(const Json::Value& entries) {
  _refundableEntries.clear();
  for (const Json::Value& record : entries.Elements()) {
    const auto entry = std::make_shared<const EscrowEntry>(record);
    if (entry->State != EscrowEntryState::Refundable || _refundableEntries.contains(entry->ID)) continue;
    _refundableEntries[entry->ID] = entry;
  }
  _numRefundables = static_cast<int32_t>(_refundableEntries.size());
  if (_events) _events->QueueEvent(RefundableItemsDataUpdatedEvent);
}

void EscrowManager::RefetchData(OnComplete onComplete) {
  _fetchDataCallbacks.push_back(std::move(onComplete));
  if (std::exchange(_isFetchingData, true)) return;
  _dataLoaded = false;
  _refundableEntries.clear();
  const Profile::OnReply fetched(this, [this](const Json::Value& result) {
    const bool success = result["success"].AsBoolean();
    if (success) {
      StoreRefundables(result["refundableEntries"]);
    } else {
      LoggingManager::LogError("EscrowManager:  Escrow data fetch was unsuccesful: " +
                               result["error"].Text());
    }
    FinishFetch(success);
  });
  const Profile::OnReply failed(this, [this](const Json::Value& error) {
    const std::string text = "EscrowManager:  Fetching refundable escrow data failed.";
    error.IsNull() ? LoggingManager::LogWarning(text) : LoggingManager::LogError(text);
    FinishFetch(false);
  });
  _profile->SendProfileTransaction(ServerController, "GetRefundableEscrowEntries", {}, fetched, failed);
}

void EscrowManager::FinishFetch(bool success) {
  _dataLoaded = success;
  _isFetchingData = false;
  OnComplete::Bundle(std::exchange(_fetchDataCallbacks, {})).Invoke(success);
}

std::string EscrowManager::FindNextRefundableEntryId(bool includeItemsWithInFlightClaims) const {
  for (const auto& [id, entry] : _refundableEntries) {
    if (includeItemsWithInFlightClaims || !IsClaimInFlightFor(id)) return id;
  }
  return "";
}

std::shared_ptr<const EscrowManager::EscrowEntry> EscrowManager::GetRefundableEntryById(
    std::string_view id) const {
  const auto found = _refundableEntries.find(id);
  return found == _refundableEntries.end() ? nullptr : found->second;
}

// --- claims

void EscrowManager::ClaimRefund(const std::string& id, OnComplete onComplete, bool blocking) {
  if (!GetRefundableEntryById(id)) {
    LoggingManager::LogWarning("EscrowManager:  Attempted to claim a non-existent escrow entry: " + id);
    return onComplete.Invoke(false);
  }
  const bool isInFlight = IsClaimInFlightFor(id);
  _claims[id].push_back(std::move(onComplete));
  if (isInFlight) return;

  const Profile::OnReply replied(this, [this, id](const Json::Value& result) {
    const bool success = result["success"].AsBoolean();
    if (!success) {
      LoggingManager::LogWarning("EscrowManager:  Refund claim for " + id +
                                 " was unsuccesful: " + result["error"].Text());
    }
    FinishClaim(id, success);
  });
  const Profile::OnReply failed(this, [this, id](const Json::Value&) {
    LoggingManager::LogWarning("EscrowManager:  Refund claim for " + id + " failed.");
    FinishClaim(id, false);
  });
  _profile->SendProfileTransaction(ServerController, "ClaimRefund",
                                   Json::Value::Object({{"escrowEntryId", id}}), replied, failed, blocking);
}

void EscrowManager::FinishClaim(const std::string& id, bool success) {
  if (success && RemoveRefundableEntry(id)) --_numRefundables;
  const OnComplete waiting = OnComplete::Bundle(std::exchange(_claims[id], {}));
  _claims.erase(id);
  waiting.Invoke(success);
}
