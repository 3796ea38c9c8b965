#include "game/profile/ProfileData.h"

#include "engine/base/Clock.h"
#include "game/cellar/Statistics.h"
#include "game/profile/Profile.h"
#include "json/Converter.h"

namespace {

template <class T>
T ValueOf(const Json::OrderedMap<T>& map, std::string_view key) {
  const auto found = map.find(key);
  return found == map.end() ? T() : found->second;
}

}  // namespace

void ProfileData::Load(const Json::Value& record) {
  if (record.IsNull()) return;
  Name = record["Name"].Text();
  RateMeSeen = record["RateMeLastSeen"].AsInt();
  NoMoreRateMe = record["NoMoreRateMe"].AsBoolean();
  RateMeiOSNativeCount = record["RateMeiOSNativeCount"].AsInt();
  RateMeiOSNativeViews = Json::Converter::AsIntList(record["RateMeiOSNativeViews"]);
  RateMeiOSNativeForceShowFlag = record["RateMeiOSNativeForceShowFlag"].AsBoolean();
  XP = record["XP"].AsLong();
  Level = record["Level"].AsInt();
  // Currencies that the server leaves out keep their amount. Victory points come with the arena's own data.
  for (const auto& [name, amount] : record["Currencies"].Members()) {
    if (name != Currency::VictoryPoints) _currencies[name] = amount.AsLong();
  }
  Upgrades = Json::Converter::AsObjectDictionary<int32_t>(record["Upgrades"], &Json::Value::AsInt);
  UpgradeTimers = Json::Converter::AsObjectDictionary<int64_t>(record["UpgradeTimers"], &Json::Value::AsLong);
  _seenFlags.clear();
  for (const Json::Value& flag : record["SeenFlags"].Elements()) _seenFlags.insert(flag.Text());
  _purchases =
      Json::Converter::AsObjectDictionary<int32_t>(record["StorePurchaseLimits"], &Json::Value::AsInt);
  _currenciesLastUpdate =
      Json::Converter::AsObjectDictionary<int64_t>(record["CurrenciesLastUpdate"], &Json::Value::AsLong);
  _unlockedRooms = Json::Converter::AsStringList(record["UnlockedRooms"]);
  PvEBattleID = record["PvEBattleID"].Text();
  TollanIDEmail = record["TollanID"].Text();
  MajorUpdate = record["MajorUpdate"].AsInt();
  GdprData = Json::Converter::AsObjectDictionary<std::string>(record["LatestGDPRData"], &Json::Value::Text);
  ToSAcceptanceTs = record["ToSAcceptanceTs"].AsInt();
}

void ProfileData::Teardown() {
  Load(Json::Value::Object());
  // Loading does not clear these.
  _currencies.clear();
  _tempSeenFlags.clear();
}

int32_t ProfileData::GetLatestNativeRate() const {
  int32_t latest = 0;
  for (const int32_t time : RateMeiOSNativeViews) latest = std::max(latest, time);
  return latest;
}

// --- the purse and what it has bought

std::vector<std::string> ProfileData::GetCurrencyNames() const {
  std::vector<std::string> names;
  for (const auto& [name, amount] : _currencies) names.push_back(name);
  return names;
}

int64_t ProfileData::GetCurrencyRaw(std::string_view currency) const {
  return ValueOf(_currencies, currency);
}

std::optional<int64_t> ProfileData::GetCurrencyLastUpdate(std::string_view currency) const {
  const auto found = _currenciesLastUpdate.find(currency);
  return found == _currenciesLastUpdate.end() ? std::nullopt : std::optional(found->second);
}

void ProfileData::SetVictoryPoints(int64_t points) {
  const int64_t before = std::exchange(_currencies[Currency::VictoryPoints], points);
  if (points != before) _events.QueueEvent(Profile::CurrencyChangedEventName, "");
}

int32_t ProfileData::GetCurrentUpgradeLevel(std::string_view id) const {
  return ValueOf(Upgrades, id);
}

bool ProfileData::IsRoomUnlocked(std::string_view room) const {
  return std::ranges::find(_unlockedRooms, room) != _unlockedRooms.end();
}

int32_t ProfileData::NumOffersPurchased(std::string_view offer) const {
  return ValueOf(_purchases, offer);
}

int32_t ProfileData::NumOffersMayPurchase(std::string_view offer, int32_t limit) const {
  return std::min(limit, limit - NumOffersPurchased(offer));
}

// --- flags

bool ProfileData::HasSeenAny(const Flags& flags) const {
  return std::ranges::any_of(flags, [this](const std::string& flag) { return HasSeen(flag); });
}

bool ProfileData::HasSeenAll(const Flags& flags) const {
  return std::ranges::all_of(flags, [this](const std::string& flag) { return HasSeen(flag); });
}

void ProfileData::MarkAsSeen(const std::string& flag, OnReply success, OnReply failure) {
  // Until the server has stored the flag, replies to earlier requests remove it from _seenFlags, and a lesson
  // would start again.
  const bool isHeld = _tempSeenFlags.insert(flag).second;
  const OnReply replied(this, [this, flag, isHeld, success](const Json::Value& result) {
    _seenFlags.insert(flag);
    if (isHeld) _tempSeenFlags.erase(flag);
    success(result);
  });
  Send("MarkAsSeen", Json::Value::Object({{"seen", flag}}), replied, failure);
  _seenFlags.insert(flag);
  if (isHeld) Statistics::Current().TrackSeenFlag(flag);
}

bool ProfileData::TryMarkAsTempSeen(const std::string& flag) {
  const bool isNew = _tempSeenFlags.insert(flag).second;
  if (isNew) Statistics::Current().TrackSeenFlag(flag);
  return isNew;
}

bool ProfileData::TryMarkAsSeen(const std::string& flag, OnReply success, OnReply failure) {
  if (HasSeen(flag)) return false;
  MarkAsSeen(flag, std::move(success), std::move(failure));
  return true;
}

void ProfileData::TryMarkAsSeen(const Flags& flags, Action<> completed, OnReply failure) {
  const auto left = std::make_shared<size_t>(flags.size());  // a flag that fails is never subtracted
  const Action<> done([left, completed = std::move(completed)] {
    if (--*left == 0) completed();
  });
  const OnReply marked([done](const Json::Value&) { done(); });
  for (const std::string& flag : flags) {
    if (!TryMarkAsSeen(flag, marked, failure)) done();
  }
}

// --- what the player says about the game

void ProfileData::Send(const char* action, const Json::Value& body, OnReply success, OnReply failure) {
  if (!_profile) return;
  _profile->SendProfileTransaction(ServerUserController, action, body, std::move(success),
                                   std::move(failure));
}

void ProfileData::SetName(const std::string& name) {
  if (_profile)
    _profile->SendProfileTransaction(ServerUserController, "RenameUser",
                                     Json::Value::Object({{"name", name}}), {},
                                     WhenRefused::Say({}, "name_refused"));
  Name = name;
}

void ProfileData::SetRateMeSeen() {
  Send("RateMeSeen", Json::Value::Object({{"name", "dummy"}}));
}

void ProfileData::SetNoMoreRateMe() {
  Send("NoMoreRateMe", Json::Value::Object({{"name", "dummy"}}));
}

void ProfileData::SetNativeRateView() {
  const auto now = static_cast<int32_t>(Clock::UtcSeconds());
  Send("NativeRateViewed", Json::Value::Object({{"Time", now}}));
}
