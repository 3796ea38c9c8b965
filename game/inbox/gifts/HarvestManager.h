#pragma once

#include "engine/base/Tracked.h"
#include "game/cellar/Event.h"
#include "json/Value.h"

class Profile;

// Hero points that the server gives away from time to time.
class HarvestManager final : public Tracked {
 public:
  static constexpr EventName<Json::Value> HarvestResponseEventName{"HarvestResponse"};

  explicit HarvestManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& harvestData);
  void Teardown() { _lastHarvestAt = 0; }

  int64_t LastHarvestAt() const { return _lastHarvestAt; }
  int32_t GetSecondsLeftOnCooldown() const;
  bool IsHarvestAvailable() const { return GetSecondsLeftOnCooldown() == 0; }
  void DoHarvest();

 private:
  void OnHarvestSuccess(const Json::Value& result);

  Profile& _profile;
  int64_t _lastHarvestAt = 0;
};
