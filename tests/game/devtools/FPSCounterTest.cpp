#include "game/devtools/measure/FPSCounterUIController.h"

#include <regex>
#include <set>

#include "game/assets/AssetManager.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/measure/BatteryMonitor.h"
#include "game/devtools/measure/BatteryUsageTool.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct FPSCounterTest : HubTest {};

TEST_F(FPSCounterTest, PlayersSeeNoneOfIt) {
  ASSERT_TRUE(World::FindFirst<FPSCounterUIController>());
  Pass(1);
  for (const char* part : {"FPS", "Info-Service", "UUID", "Build Id", "Android"})
    EXPECT_FALSE(Reads(part)) << part;
}

TEST_F(FPSCounterTest, PlayersSeeThatADownloadTakesLong) {
  const auto says = [] { return Reads("Downloading"); };
  server.SetSilent(true);
  App().GetAssetManager().DownloadAsset("choreography_korrag");
  Pass(0.5f);
  EXPECT_FALSE(says()) << "most are over before anybody could read it";
  Pass(1);
  EXPECT_TRUE(says());
  App().GetEventManager().TriggerEvent(NetworkManager::PoorNetworkConditionEventName);
  Look("downloading");
  const auto edges = [](const char* name) {
    return Widget::BoundsOf(*Screen::Named(name).at(0), Screen::Root());
  };
  for (const PivotPoint place : {PivotPoint::Top, PivotPoint::Left}) {
    const Ref<ImportantFTUEUIController> lesson =
        ImportantFTUEUIController::Show("Tap the ship.", place, UILayerEnums::ConfirmationLayer, true);
    Pass(0.1f);
    EXPECT_LE(edges("Message").high.y, edges("Downloading").low.y) << "a lesson can be read meanwhile";
    lesson->Hide();
  }
  server.SetSilent(false);
  EXPECT_TRUE(Until([&] { return !App().GetAssetManager().Downloading(); }));
  EXPECT_TRUE(says()) << "the next one may follow at once";
  Pass(2.5f);
  EXPECT_FALSE(says());
}

struct FPSCounterForDevelopersTest : FPSCounterTest {
  void SetUp() override {
    server.RestartWithDebugController();
    FPSCounterTest::SetUp();
  }
};

TEST_F(FPSCounterForDevelopersTest, ItSaysWhatIsMeasured) {
  EXPECT_TRUE(Until([] { return Reads(" FPS"); }));
  EXPECT_TRUE(Reads("Info-Service: Dev"));
  EXPECT_FALSE(Reads("Coverage"));
  EXPECT_FALSE(Reads("Battery"));

  const auto fillRate = Json::Create<DeveloperTool>("FillRate");
  fillRate->Start(App());
  App().GetBatteryMonitor()->StartBatteryMonitoring();
  Pass(0.1f);
  const Ref<BatteryUsageTool> battery = App().GetBatteryMonitor()->BatteryTool();
  const BatteryUsageTool::TimeBatteryPair first = battery->BatteryLogs().front();
  battery->AddReading({first.TimeStamp + 60, first.BatteryLevel * 0.99f});
  Pass(1.5f);
  EXPECT_TRUE(Reads("Coverage: "));
  EXPECT_FALSE(Reads("Coverage: 0%"));
  EXPECT_TRUE(Reads("Battery Life: 01h:4"));
  EXPECT_TRUE(Reads("Battery Discharge Rate: High"));
  Look("fps-counter");

  Tap("Heroes");
  EXPECT_TRUE(Reads(" FPS")) << "over every screen";
  GoHome();
  FPSCounterUIController::Toggle();
  Pass(0.1f);
  EXPECT_FALSE(Reads(" FPS"));
  FPSCounterUIController::Toggle();
  EXPECT_TRUE(Until([] { return Reads(" FPS"); }));
}

// The tools keep running when the scene or the screen changes.
TEST_F(FPSCounterForDevelopersTest, EachToolMeasuresTheRunningGame) {
  const auto overdraw = Json::Create<DeveloperTool>("Overdraw"),
             hardware = Json::Create<DeveloperTool>("Hardware");
  overdraw->Start(App());
  hardware->Start(App());
  const auto tellsOverdraw = [] {
    return std::ranges::any_of(World::FindAll<Label>(), [](const Ref<Label>& label) {
      return std::regex_match(label->Text(), std::regex("Overdraw: [1-9][0-9.]*%"));
    });
  };
  EXPECT_TRUE(Until(tellsOverdraw));
  Pass(6);
  KeepPicture("overdraw");
  const Json::Value report = Json::Parser::Parse(ReadFile(Device::DataFolder() + "/hardware.json").value());
  std::set<std::string> sources;
  for (const Json::Value readings : report["hardwareProfile"].Elements())
    sources.insert(readings[0]["source"].Text());
  for (const char* source : {"BatteryInstrument", "CPUInstrument", "MemoryInstrument", "NetworkInstrument"})
    EXPECT_TRUE(sources.contains(source)) << source;
}

}  // namespace
