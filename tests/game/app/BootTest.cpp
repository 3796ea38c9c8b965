#include "game/app/services/ExperimentManager.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/game/app/BootFixture.h"
#include "tests/game/net/BadServer.h"

namespace {

namespace fs = std::filesystem;

TEST_F(BootTest, AHealthyStartWritesNoErrorAndAsksNothing) {
  ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  Scene::Load("StartScene");
  EXPECT_TRUE(Until(IsBooted));
  EXPECT_EQ(problems, std::vector<std::string>());
  EXPECT_EQ(PopupTitles(), std::vector<std::string>());
  EXPECT_FALSE(App().GetCombatAITuningDataManager().Tuning().HealFilterProfileID.empty());

  App().Relaunch();
  Step(0.02f);
  EXPECT_FALSE(IsBooted());
  EXPECT_TRUE(Until(IsBooted)) << "and once more, with everything on the device already";
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(BootTest, ALongPauseEndsInARelaunchAndTheServerPlansExperiments) {
  ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  Scene::Load("StartScene");
  ASSERT_TRUE(Until(IsBooted));
  std::optional<int32_t> variant;
  App().GetExperimentManager().RequestCurrentVariantForExperimentDynamic(App().GetProfile(), "Greeting", 3,
                                                                         [&](int32_t its) { variant = its; });
  EXPECT_TRUE(Until([&] { return variant.has_value(); }));
  EXPECT_GE(variant.value_or(-1), 0);

  World::SetPaused(true);
  Clock::Advance(119);
  World::SetPaused(false);
  EXPECT_FALSE(Until([] { return App().AppNeedsRestart(); }, 0.0001f));
  Clock::Advance(80);
  World::SetPaused(false);
  EXPECT_TRUE(Until([] { return App().AppNeedsRestart() || !IsBooted(); }))
      << "it counts from the same pause";
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(BootTest, AChangeOfSceneRunsTheLastPhasesAgain) {
  ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  Scene::Load("StartScene");
  ASSERT_TRUE(Until(IsBooted));
  const auto isIn = [](const char* state) {
    return [state] {
      const Ref<IGameState> current = App().GetGameStateManager().GetCurrentState();
      return current && current->Name() == state;
    };
  };
  EXPECT_TRUE(Until(isIn("SkyholmState")));
  App().SwitchToState("EmptyState");
  EXPECT_FALSE(App().GetGameStateManager().GetCurrentState());
  EXPECT_TRUE(Until(isIn("EmptyState")));
  EXPECT_EQ(Scene::OpenName(), "EmptyScene");
  App().SwitchToState("SkyholmState");
  EXPECT_TRUE(Until(isIn("SkyholmState")));
  EXPECT_EQ(Scene::OpenName(), App().CurrentSceneID());
  EXPECT_TRUE(App().IsInDeepestPhase());
  EXPECT_EQ(problems, std::vector<std::string>());
}

// The server of a bad day: what is asked of it is answered by the test.
class BadDayTest : public BootTest {
 protected:
  BadDayTest() {
    ServeAt(server.Port());
    const std::string port = std::to_string(server.Port());
    answers["getenvironmentconfig"] =
        R"({"name": "Dev", "defaultUrl": "http://127.0.0.1", "auth": {"port": )" + port +
        R"(}, "transaction": {"port": )" + port + "}}";
    SetVersions(
        {{"AssetVersion", "1"}, {"DataVersion", "1"}, {"TransactionVersion", "1"}, {"PlatformVersion", "1"}});
  }
  void SetVersions(std::initializer_list<Json::Member> result) {
    answers["GetTransactionBuildVersion"] = Json::Writer::Write(
        Json::Value::Object({{"code", 200}, {"result", Json::Value::Object(result)}}), false);
  }

  // A request is answered by the first text whose name it contains; without one, never.
  void Step(float seconds) override {
    while (const std::optional<std::string> request = server.TakeRequest()) {
      ++asked;
      const auto isMeant = [&](const auto& answer) { return request->find(answer.first) != request->npos; };
      const auto answer = std::ranges::find_if(answers, isMeant);
      if (answer != answers.end()) server.Reply(answer->second);
    }
    BootTest::Step(seconds);
  }
  // The titles of the pop-ups that come first.
  std::vector<std::string> Trouble(float seconds = 0.02f) {
    Scene::Load("StartScene");
    EXPECT_TRUE(Until([] { return !SystemPopups::Open().empty(); }, seconds));
    Step(0.02f);
    return PopupTitles();
  }

  BadServer server;
  std::map<std::string, std::string> answers;
  int asked = 0;
};

const std::vector<std::string> noConnection = {"No connection", "That did not work"};

TEST_F(BadDayTest, NoServer) {
  server.Refuse();
  EXPECT_EQ(Trouble(), noConnection);
  Press(SystemPopups::Answer::Ok);
  EXPECT_TRUE(App().AppNeedsRestart());
}

TEST_F(BadDayTest, AServerThatHangs) {
  answers.clear();
  EXPECT_EQ(Trouble(1), noConnection);
}

TEST_F(BadDayTest, VersionsThatAreNone) {
  SetVersions({{"AssetVersion", "1"}, {"DataVersion", "../../etc"}});
  EXPECT_EQ(Trouble(), std::vector<std::string>({"Unhandled Exception", "That did not work"}));
}

TEST_F(BadDayTest, AMaintenance) {
  answers["GetTransactionBuildVersion"] = R"({"code": 503})";
  EXPECT_EQ(Trouble(), std::vector<std::string>{"Skyholm is closed for a while"});
  Press(SystemPopups::Answer::Cancel);
  EXPECT_TRUE(World::Quitting());
}

TEST_F(BadDayTest, AGateThatEndsHere) {
  std::string opened;
  Device::SetBrowser([&](const std::string& url) { opened = url; });
  SetVersions({{"HardGate", "https://store.example/ostrel"}});
  EXPECT_EQ(Trouble(), std::vector<std::string>{"A new version is here"});
  Press(SystemPopups::Answer::Ok);
  EXPECT_EQ(opened, "https://store.example/ostrel");
  EXPECT_TRUE(World::Quitting());
  Device::SetBrowser({});
}

TEST_F(BadDayTest, ADownloadThatStallsFiveTimes) {
  int poor = 0;
  Scene::Load("StartScene");
  EXPECT_TRUE(Until([this] { return asked == 4; })) << "environment, versions and two manifests";
  App().GetEventManager().OnNextEvent("PoorNetworkConditionEventName",
                                      Action<const std::any&>([&](const std::any&) { ++poor; }), this);
  Step(14);
  Step(0.02f);
  EXPECT_EQ(poor, 0);
  Step(2);
  EXPECT_EQ(poor, 1);
  EXPECT_TRUE(Until([] { return !SystemPopups::Open().empty(); }, 1));
  Step(0.02f);
  EXPECT_EQ(PopupTitles(), noConnection);
  EXPECT_FALSE(Preferences::Has("DataVersion"));
}

TEST_F(BadDayTest, AManifestThatIsDamaged) {
  answers["manifest"] = "no manifest";
  EXPECT_EQ(Trouble(), std::vector<std::string>{"That did not work"});
  EXPECT_FALSE(fs::exists(Device::DataFolder() + "/Data.manifest.1.Android.bin"))
      << "the next start fetches it anew";
}

TEST_F(BadDayTest, ADiskThatIsFull) {
  answers["manifest"] = std::string(200000, 'x');
  const FullDisk disk(100000);
  EXPECT_EQ(Trouble(), std::vector<std::string>{"That did not work"});
  EXPECT_FALSE(Preferences::Has("DataVersion"));
}

TEST_F(BadDayTest, TooLittleRoom) {
  Start();
  App().GetGlobalConfig().freeDiskStorageError = std::numeric_limits<int64_t>::max();
  EXPECT_FALSE(App().CheckFreeDiskSpace());
  EXPECT_FALSE(App().CheckFreeDiskSpace());
  EXPECT_EQ(PopupTitles(), std::vector<std::string>{"No room left"});
  Press(SystemPopups::Answer::Ok);
  EXPECT_TRUE(World::Quitting());
}

}  // namespace
