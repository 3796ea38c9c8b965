#pragma once

#include "engine/objects/Component.h"
#include "game/devtools/measure/Observed.h"
#include "json/Enum.h"

// Records the battery level once a minute, and estimates how long a full battery lasts.
class BatteryUsageTool final : public Component, public Observed<float> {
 public:
  static constexpr float INVALID_TIME = -1;
  JSON_MEMBER_ENUM(BatteryDischargeRate, Unknown, Calculating, Charging, Low, Medium, High);

  struct TimeBatteryPair {
    float TimeStamp = 0;     // seconds since the start
    float BatteryLevel = 0;  // 1 is full
  };

  static void Describe(Type<BatteryUsageTool>& type) { type.Base<Component>(); }

  const std::vector<TimeBatteryPair>& BatteryLogs() const { return _batteryLog; }
  void AddReading(TimeBatteryPair reading);

  bool HasTimeEstimate() const { return _batteryLog.size() > 1; }
  // When the battery will be empty, in seconds since the start. INVALID_TIME if it is not draining.
  float EstimateTotalBatteryDurationImmediate() const;  // at the speed of the last minute
  float EstimateTotalBatteryDurationCompleteSession() const;
  float GetBatteryLifeConsumedSoFar() const;  // as a part of a full charge
  BatteryDischargeRate EstimateDischargeRate() const;

  void OnFrame() override;

 private:
  static constexpr float updateIntervalSecs = 60;

  std::vector<TimeBatteryPair> _batteryLog;
};
