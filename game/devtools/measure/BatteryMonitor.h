#pragma once

#include "engine/base/Tracked.h"

class BatteryUsageTool;

// Has the battery measured, and saves the results before it is empty. The next run finds them in the log. Off
// until something starts it.
class BatteryMonitor final : public Tracked {
 public:
  static constexpr const char* BatteryLogFileName = "battery.json";  // in the device's data folder

  void StartBatteryMonitoring();
  void StopBatteryMonitoring();
  bool IsMonitoringBattery() const { return _batteryTool != nullptr; }
  Ref<BatteryUsageTool> BatteryTool() const { return _batteryTool; }

 private:
  static constexpr float batteryLogPersistenceThreshold = 0.21f;

  void OnBatteryReadingUpdated(float reading);
  void PersistBatteryLogs() const;
  static void PrintPersistedBatteryLog();

  Ref<BatteryUsageTool> _batteryTool;
};
