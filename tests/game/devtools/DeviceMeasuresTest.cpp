// Measurements of the device: its battery, and sessions that are sent to the profiling server.
#include "engine/web/WebRequest.h"
#include "game/devtools/measure/BatteryMonitor.h"
#include "game/devtools/measure/BatteryUsageTool.h"
#include "game/devtools/measure/ProfilerDataExporter.h"
#include "game/devtools/measure/QuonceProfiler.h"
#include "json/Parser.h"
#include "json/Text.h"
#include "tests/engine/LocalServer.h"
#include "tests/game/app/AppTest.h"

namespace {

struct BatteryTest : AppTest {
  using Rate = BatteryUsageTool::BatteryDischargeRate;
  using Readings = std::vector<BatteryUsageTool::TimeBatteryPair>;
};

TEST_F(BatteryTest, ItReckonsWhenTheBatteryIsEmpty) {
  const struct {
    Readings readings;
    float empty, consumed;
    Rate rate;
  } cases[] = {
      {{}, -1, 0, Rate::Calculating},
      {{{0, 1}}, -1, 0, Rate::Calculating},
      {{{5, 1}, {5, 0.9f}}, -1, 0.1f, Rate::Unknown},
      {{{0, 0.5f}, {60, 0.5f}}, -1, 0, Rate::Charging},
      {{{0, 0.5f}, {60, 0.6f}}, -1, -0.1f, Rate::Charging},
      {{{0, 1}, {600, 0.9f}}, 6000, 0.1f, Rate::High},
      {{{0, 1}, {600, 0.98f}}, 30000, 0.02f, Rate::Medium},
      {{{0, 1}, {600, 0.99f}}, 60000, 0.01f, Rate::Low},
      {{{0, 1}, {300, 0.99f}, {600, 0.9f}}, 6000, 0.1f, Rate::High},
  };
  for (const auto& [readings, empty, consumed, rate] : cases) {
    auto& tool = Object::Create()->Add<BatteryUsageTool>();
    for (const auto& reading : readings) tool.AddReading(reading);
    EXPECT_NEAR(tool.EstimateTotalBatteryDurationCompleteSession(), empty, 60);
    EXPECT_NEAR(tool.GetBatteryLifeConsumedSoFar(), consumed, 0.001f);
    EXPECT_EQ(tool.EstimateDischargeRate(), rate) << readings.size();
  }
}

TEST_F(BatteryTest, ItsLogOutlivesAnEmptyBattery) {
  Start();
  BatteryMonitor& monitor = *App().GetBatteryMonitor();
  const std::string file = Device::DataFolder() + "/" + BatteryMonitor::BatteryLogFileName;
  monitor.StartBatteryMonitoring();
  Frames(2);
  ASSERT_EQ(monitor.BatteryTool()->BatteryLogs().size(), 1) << "a reading at once, and then one a minute";
  monitor.BatteryTool()->AddReading({100, 0.2101f});
  EXPECT_FALSE(ReadFile(file));
  monitor.BatteryTool()->AddReading({200, 0.21f});
  const Json::Value log = Json::Parser::Parse(ReadFile(file).value())["batteryLog"];
  ASSERT_EQ(log.Size(), 3);
  EXPECT_EQ(log[2]["time"].AsFloat(), 200);
  EXPECT_EQ(log[2]["batteryLevel"].AsFloat(), 0.21f);

  monitor.StopBatteryMonitoring();
  EXPECT_FALSE(monitor.IsMonitoringBattery());
  WriteFile(file, "[{");  // as if the game was killed while writing
  monitor.StartBatteryMonitoring();
  EXPECT_TRUE(monitor.IsMonitoringBattery());
  problems.clear();
}

struct QuonceProfilerTest : AppTest {
  QuonceProfilerTest() { Start(); }
  ~QuonceProfilerTest() override { QuonceProfiler::Setup("", "", "", ""); }

  void UseServer() {
    const std::string address = server.Address();
    QuonceProfiler::Setup("127.0.0.1", address.substr(address.rfind(':') + 1), "quonces", "vorsk");
  }
  Json::Value Sent(const std::string& field) {
    for (int frames = 0; frames < 1000 && WebRequest::AnyUnderWay(); ++frames) {
      WebRequest::Await(0.01f);
      Frames(1);
    }
    const size_t begin = body.find(field + "=") + field.size() + 1;
    return Json::Parser::Parse(Json::UnescapeUrl(body.substr(begin, body.find('&', begin) - begin)));
  }

  std::string body;
  LocalServer server{[this](const LocalServer::Request& request) {
    body = request.body;
    return LocalServer::Reply{.status = 500};
  }};
};

TEST_F(QuonceProfilerTest, AStoppedSessionIsSentWhole) {
  UseServer();
  QuonceProfiler::PauseProfileSessionIfRunning("boot");
  QuonceProfiler::StopProfileSessionIfRunning("boot");
  QuonceProfiler::StartProfileSession("boot");
  QuonceProfiler::StartProfileSession("boot");
  QuonceProfiler::LogProfileSessionIfRunning("boot", {"a", "b", "c", "d", "e", "f", "g"});
  Frames(5);  // half a second
  QuonceProfiler::StopProfileSessionIfRunning("boot");
  QuonceProfiler::StartProfileSession("boot");  // while the first one is still being sent
  const Json::Value logs = Sent("session_logs");
  EXPECT_EQ(server.Paths(), (std::vector<std::string>{"/quonces/vorsk/boot/"}));
  ASSERT_EQ(logs.Size(), 3);
  EXPECT_EQ(logs[0]["log_type"].AsInt(), 1);
  EXPECT_EQ(logs[1]["log_type"].AsInt(), 3);
  EXPECT_EQ(logs[1]["taxonomy"].Size(), 5);
  EXPECT_EQ(logs[2]["log_type"].AsInt(), 2);
  const Json::Value data = Sent("session_data");
  EXPECT_EQ(data["platform_type"].Text(), "Android");
  EXPECT_NEAR(data["time_elapsed"].AsFloat(), 0.5f, 0.2f);

  QuonceProfiler::StopProfileSessionIfRunning("boot");
  EXPECT_EQ(Sent("session_logs").Size(), 2) << "the second session is one of its own";
}

TEST_F(QuonceProfilerTest, AReportIsSentAsItWas) {
  JsonProfilerDataConverter report;
  NetEndpointProfilerDataExporter exporter(server.Address());
  exporter.AddData(report);
  report.AddData("Events", {TimeValuePair<std::string>("über & über = 100 %")});
  exporter.Export();
  const Json::Value sent = Sent("profiler_data_json");
  EXPECT_EQ(sent["hardwareProfile"][0][0]["value"].Text(), "über & über = 100 %");
}

TEST_F(QuonceProfilerTest, WithoutAServerNothingIsSent) {
  QuonceProfiler::StartProfileSession("boot");
  QuonceProfiler::StopProfileSessionIfRunning("boot");
  EXPECT_FALSE(WebRequest::AnyUnderWay());
}

}  // namespace
