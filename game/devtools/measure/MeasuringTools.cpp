// What developers can watch while they play: ./play --debug --tool NAME. "Real colors" in the debug menu ends
// the two tools that change the picture.
#include "engine/device/Device.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/LastingTool.h"
#include "game/devtools/measure/BatteryMonitor.h"
#include "game/devtools/measure/FillrateTool.h"
#include "game/devtools/measure/Instruments.h"
#include "game/devtools/measure/OverdrawCalculator.h"
#include "game/devtools/measure/ProfilerDataExporter.h"

namespace {

// How much of the screen the world covers.
struct FillRate final : DeveloperTool {
  void Start(OstrelApp&) override { LastingTool::Get<FillrateWatch>(); }
};

// How often each pixel of the screen is painted.
struct Overdraw final : DeveloperTool {
  void Start(OstrelApp&) override {
    const Ref<Object> calculator = Object::Create("Overdraw Calculator");
    calculator->KeepOnLoad();
    calculator->Add<OverdrawCalculator>();
  }
};

// How long the battery lasts.
struct Battery final : DeveloperTool {
  void Start(OstrelApp& app) override { app.GetBatteryMonitor()->StartBatteryMonitoring(); }
};

// Measures the device, and saves the results as "hardware.json" in the data folder.
struct Hardware final : DeveloperTool {
  void Start(OstrelApp& app) override {
    _stats.AddInstrument(std::make_unique<BatteryInstrument>());
    _stats.AddInstrument(std::make_unique<CPUInstrument>());
    _stats.AddInstrument(std::make_unique<MemoryInstrument>());
    _stats.AddInstrument(std::make_unique<NetworkInstrument>());
    _stats.StartInstruments(app.CoroutineRunner(), 1);
    app.CoroutineRunner().Start(Write(), &_stats);
  }

 private:
  Routine Write() {
    const std::string path = Device::DataFolder() + "/hardware.json";
    LoggingManager::Log("What is measured stands in " + path);
    while (true) {
      co_await Seconds(5);
      JsonProfilerDataConverter report;
      report.AddData(_stats);
      PlainTextProfilerDataExporter file(path);
      file.AddData(report);
      file.Export();
    }
  }

  HardwareStatsTool _stats;
};

const Json::Registered<FillRate> fillRate;
const Json::Registered<Overdraw> overdraw;
const Json::Registered<Battery> battery;
const Json::Registered<Hardware> hardware;

}  // namespace
