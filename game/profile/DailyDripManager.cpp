#include "game/profile/DailyDripManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/Statistics.h"
#include "game/profile/Profile.h"

void DailyDripManager::Load(const Json::Value& record) {
  if (!record.IsNull()) {
    if (const auto state = EnumTableOf(DailyDripState()).Read(record["state"].View())) {
      _state = static_cast<DailyDripState>(*state);
    } else {
      LoggingManager::LogWarning("The daily drip is in the unknown state \"" + record["state"].Text() + "\"");
    }
    const int64_t before =
        std::exchange(_lastCollectionTimestamp, record["lastCollectionTimestamp"].AsLong());
    // No notification if the well is still closed, or already full.
    if (GetTimeTillCollect() <= 0 || !_profile.ProfileData().IsRoomUnlocked("DailyDripRoom")) return;
    // A new hero or level makes it full sooner.
    const int64_t full = _lastCollectionTimestamp + GetTotalChargeTime();
    if (std::exchange(_announcedFor, full) != full || before != _lastCollectionTimestamp)
      _profile.Services().announceFullDrip(GetTimeTillCollect());
  }
}

void DailyDripManager::Teardown() {
  _state = DailyDripState::Active;
  _lastCollectionTimestamp = _announcedFor = 0;
}

DailyDripLevel DailyDripManager::Level() const {
  return _design.GetLevelData(_profile.ProfileData().Level);
}

int64_t DailyDripManager::GetFillRate() const {
  const DailyDripLevel level = Level();
  return level.BaseFillRatePerHour +
         level.FillRatePerHourPerOwnedCharacter * std::ssize(_profile.CharacterManager().OwnedCharacters());
}

int64_t DailyDripManager::TimeFor(int64_t amount) const {
  const int64_t rate = GetFillRate();
  return rate == 0 ? 0 : amount * 3600 / rate;
}

int64_t DailyDripManager::GetTimeSinceLastCollect() const {
  return ServerTime::Now - _lastCollectionTimestamp;
}

int64_t DailyDripManager::GetCollectableCurrencyAmount() const {
  return std::min(GetTimeSinceLastCollect() * GetFillRate() / 3600, GetMaxCurrencyAmount());
}

DailyDripState DailyDripManager::GetDisplayState() const {
  const int64_t collectable = GetCollectableCurrencyAmount();
  if (collectable >= GetMaxCurrencyAmount()) return DailyDripState::Full;
  return collectable < Level().MinimumCollectValue ? DailyDripState::InCooldown : DailyDripState::Active;
}

int64_t DailyDripManager::GetTimeLeftInCooldown() const {
  return GetFillRate() == 0 ? 0 : TimeFor(Level().MinimumCollectValue) - GetTimeSinceLastCollect();
}

int64_t DailyDripManager::GetTimeTillCollect() const {
  if (_state != DailyDripState::Active) return 0;
  return TimeFor(std::max(GetMaxCurrencyAmount() - GetCollectableCurrencyAmount(), int64_t{0}));
}

int64_t DailyDripManager::GetTotalChargeTime() const {
  return TimeFor(GetMaxCurrencyAmount());
}

void DailyDripManager::PerformCollectDailyDrip(Action<const Json::Value&> success,
                                               Action<const Json::Value&> failure) {
  const auto amount = static_cast<int32_t>(GetCollectableCurrencyAmount());
  Statistics::Current().AddCurrency(Currency::HeroPointsProto, "daily_drip", "", {}, amount);
  _profile.SendProfileTransaction(ServerDailyDripController, "CollectDailyDrip", {}, std::move(success),
                                  std::move(failure), true);
}
