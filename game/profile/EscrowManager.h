#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/SingleUseCallback.h"
#include "json/Enum.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

class BattleModel;
class Profile;

// Payments for things that never took place. The server holds them until the player claims them back.
class EscrowManager : public Tracked {
 public:
  static constexpr const char* ServerController = "EscrowController";
  static constexpr EventName<> RefundableItemsDataUpdatedEvent{"RefundableItemsDataUpdatedEvent"};

  JSON_MEMBER_ENUM(EscrowEntryType, GenericHold, Battle, SurvivalModeBattle, PvPBattle);
  JSON_MEMBER_ENUM(EscrowEntryState, Escrowed, Refundable, Consumed, Refunded);

  struct EscrowEntry {
    explicit EscrowEntry(const Json::Value& record);
    bool HasFunds() const { return !Funds.empty(); }

    std::string ID;
    EscrowEntryType Type;
    EscrowEntryState State;
    Json::OrderedMap<int32_t> Funds;  // by currency
    int64_t Timestamp;
    Json::Value Custom;  // texts for the player, among other things
  };
  using OnComplete = SingleUseCallback<bool>;

  void Setup(Profile& profile, EventManager& events);
  void Teardown();

  void StoreRefundables(const Json::Value& entries);
  void RefetchData(OnComplete onComplete);
  bool DataLoaded() const { return _dataLoaded; }
  int32_t NumRefundables() const { return _numRefundables; }

  // In the order in which they arrived. "" and null if there is none.
  std::string FindNextRefundableEntryId(bool includeItemsWithInFlightClaims) const;
  std::shared_ptr<const EscrowEntry> GetRefundableEntryById(std::string_view id) const;
  bool RemoveRefundableEntry(std::string_view id) { return _refundableEntries.erase(id); }
  void AbandonClaimUntilNextDataLoad(std::string_view id) { RemoveRefundableEntry(id); }

  // Sends only one claim for an entry, even if this is called several times.
  void ClaimRefund(const std::string& id, OnComplete onComplete, bool blocking);
  bool IsClaimInFlightFor(std::string_view id) const { return _claims.contains(id); }
  int32_t NumRefundsInFlight() const { return static_cast<int32_t>(_claims.size()); }

 private:
  // Tells the server about each encounter whose wave has appeared, because its payment is spent from then on.
  // Before that, there may be a scene in which nobody fights yet.
  void StartEncounter(const Ref<BattleModel>& model);
  void FinishFetch(bool success);
  void FinishClaim(const std::string& id, bool success);

  Ref<BattleModel> _starting;
  Ref<Profile> _profile;
  Ref<EventManager> _events;
  Json::OrderedMap<std::shared_ptr<const EscrowEntry>> _refundableEntries;
  int32_t _numRefundables = 0;
  bool _dataLoaded = false;
  bool _isFetchingData = false;
  std::vector<OnComplete> _fetchDataCallbacks;
  Json::OrderedMap<std::vector<OnComplete>> _claims;  // in flight, with the callbacks that wait for them
  Listening _heard;
};
