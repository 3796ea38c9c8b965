#pragma once

#include "engine/base/Action.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

class EventManager;
class Profile;

// What the server stores about a player besides heroes and items: name, level, purse, and what the player has
// seen and bought. Changes made here last until the server sends the data again.
class ProfileData : public Tracked {
 public:
  static constexpr const char* ServerUserController = "UserController";

  using OnReply = Action<const Json::Value&>;
  using Flags = std::vector<std::string>;

  // Without a profile, this is the data of another player, for display only.
  explicit ProfileData(EventManager& events, Profile* profile = nullptr)
      : _events(events), _profile(profile) {}
  void Load(const Json::Value& record);
  void Teardown();

  // --- other classes only read these
  std::string Name;
  int32_t Level = 0;
  int64_t XP = 0;
  int32_t RateMeSeen = 0;
  bool NoMoreRateMe = false;
  int32_t RateMeiOSNativeCount = 0;
  std::vector<int32_t> RateMeiOSNativeViews;
  bool RateMeiOSNativeForceShowFlag = false;
  std::string TollanIDEmail;  // of the linked account
  int32_t MajorUpdate = 0;
  int32_t ToSAcceptanceTs = 0;
  Json::OrderedMap<std::string> GdprData;
  Json::OrderedMap<int32_t> Upgrades;
  Json::OrderedMap<int64_t> UpgradeTimers;  // when each ends

  std::string PvEBattleID;  // of the campaign battle that the server has started

  bool IsTollanIDLoggedIn() const { return !TollanIDEmail.empty(); }

  // --- the purse, as it was when it was last settled; Profile adds what has refilled since
  const Json::OrderedMap<int64_t>& Currencies() const { return _currencies; }
  std::vector<std::string> GetCurrencyNames() const;
  int64_t GetCurrencyRaw(std::string_view currency) const;
  std::optional<int64_t> GetCurrencyLastUpdate(std::string_view currency) const;
  void SetCurrency(std::string_view currency, int64_t amount) { _currencies[currency] = amount; }
  void SetCurrencyLastUpdate(std::string_view currency, int64_t time) {
    _currenciesLastUpdate[currency] = time;
  }
  void SetVictoryPoints(int64_t points);  // loads do not change them

  bool IsRoomUnlocked(std::string_view room) const;

  int32_t NumOffersPurchased(std::string_view offer) const;
  bool CanPurchaseOffer(std::string_view offer, int32_t limit) const {
    return NumOffersPurchased(offer) < limit;
  }

  // --- what the player has been shown. Temporary flags last as long as the application runs.
  bool HasSeen(const std::string& flag) const {
    return _seenFlags.contains(flag) || _tempSeenFlags.contains(flag);
  }
  bool HasSeenAny(const Flags& flags) const;
  bool HasSeenAll(const Flags& flags) const;
  bool TryMarkAsTempSeen(const std::string& flag);
  void MarkAsSeen(const std::string& flag, OnReply success = {}, OnReply failure = {});
  // True if this is the first time.
  bool TryMarkAsSeen(const std::string& flag, OnReply success = {}, OnReply failure = {});
  // Calls back once the server has stored all of them.
  void TryMarkAsSeen(const Flags& flags, Action<> completed, OnReply failure = {});

  // --- what the player says about the game
  void SetName(const std::string& name);
  void SetRateMeSeen();
  void SetNoMoreRateMe();

  // --- used only by tests so far
  int32_t GetLatestNativeRate() const;
  int32_t GetCurrentUpgradeLevel(std::string_view id) const;
  void SetUpgradeLevel(std::string_view id, int32_t level) { Upgrades[id] = level; }
  int32_t NumOffersMayPurchase(std::string_view offer, int32_t limit) const;
  const std::unordered_set<std::string>& SeenFlags() const { return _seenFlags; }
  const std::unordered_set<std::string>& TempSeenFlags() const { return _tempSeenFlags; }
  void SetNativeRateView();

 private:
  void Send(const char* action, const Json::Value& body, OnReply success = {}, OnReply failure = {});

  EventManager& _events;
  Profile* _profile;
  Json::OrderedMap<int64_t> _currencies;
  Json::OrderedMap<int64_t> _currenciesLastUpdate;
  std::unordered_set<std::string> _seenFlags, _tempSeenFlags;
  Json::OrderedMap<int32_t> _purchases;
  std::vector<std::string> _unlockedRooms;
};
