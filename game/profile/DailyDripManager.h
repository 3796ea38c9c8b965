#pragma once

#include "engine/base/Action.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "json/Enum.h"

class Profile;

JSON_ENUM(DailyDripState, Active, InCooldown, Full);

// The well, which fills by itself, and faster with every hero. All values are current, in seconds and units.
class DailyDripManager {
 public:
  static constexpr const char* ServerDailyDripController = "DailyDripController";

  DailyDripManager(Profile& profile, const DailyDripStaticDataManager& design)
      : _profile(profile), _design(design) {}
  void Load(const Json::Value& record);
  void Teardown();

  int64_t GetFillRate() const;  // per hour
  int64_t GetTimeSinceLastCollect() const;
  int64_t GetCollectableCurrencyAmount() const;
  int64_t GetMaxCurrencyAmount() const { return Level().MaxStoredValue; }
  DailyDripState GetDisplayState() const;
  // Times are 0 if nothing drips.
  int64_t GetTimeLeftInCooldown() const;  // below 0 when it is over
  int64_t GetTimeTillCollect() const;     // until it is full
  int64_t GetTotalChargeTime() const;

  void PerformCollectDailyDrip(Action<const Json::Value&> success, Action<const Json::Value&> failure);

 private:
  DailyDripLevel Level() const;
  int64_t TimeFor(int64_t amount) const;

  Profile& _profile;
  const DailyDripStaticDataManager& _design;
  DailyDripState _state = DailyDripState::Active;  // as the server reports it
  int64_t _lastCollectionTimestamp = 0;
  int64_t _announcedFor = 0;  // when it will be full, according to the last notification
};
