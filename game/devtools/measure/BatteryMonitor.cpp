#include "game/devtools/measure/BatteryMonitor.h"

#include <filesystem>

#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Managed.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/measure/BatteryUsageTool.h"
#include "json/Parser.h"
#include "json/Writer.h"

static const Managed<BatteryMonitor> managed;

Ref<BatteryMonitor> OstrelApp::GetBatteryMonitor() const {
  return managed.Find(*this);
}

namespace {

std::string LogFile() {
  return Device::DataFolder() + "/" + BatteryMonitor::BatteryLogFileName;
}

}  // namespace

void BatteryMonitor::StartBatteryMonitoring() {
  if (IsMonitoringBattery()) return;
  Guarded(&PrintPersistedBatteryLog, [] { return "the battery's last log"; });
  _batteryTool = &OstrelApp::Host()->Add<BatteryUsageTool>();
  _batteryTool->AddObserver({this, &BatteryMonitor::OnBatteryReadingUpdated});
}

void BatteryMonitor::StopBatteryMonitoring() {
  Object::Destroy(_batteryTool);
}

void BatteryMonitor::OnBatteryReadingUpdated(float reading) {
  if (reading > batteryLogPersistenceThreshold) return;
  Guarded([&] { PersistBatteryLogs(); }, [] { return "the battery's log"; });
}

void BatteryMonitor::PersistBatteryLogs() const {
  const Json::Value log = Json::Value::Array();
  for (const auto& [time, level] : _batteryTool->BatteryLogs())
    log.Append(Json::Value::Object({{"time", time}, {"batteryLevel", level}}));
  WriteFile(LogFile(), Json::Writer::Write(Json::Value::Object({{"batteryLog", log}})));
}

void BatteryMonitor::PrintPersistedBatteryLog() {
  if (!std::filesystem::exists(LogFile())) return;
  LoggingManager::Log("BatteryLog: Last recorded battery log follows:");
  const Json::Value file = Json::Parser::Parse(ReadFile(LogFile()).value_or(""));
  for (const Json::Value reading : file["batteryLog"].Elements()) {
    LoggingManager::Log("BatteryLog: timestamp=" + reading["time"].Text() +
                        " batteryLevel=" + reading["batteryLevel"].Text());
  }
}
