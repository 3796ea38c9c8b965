#include "game/data/config/GlobalConfigManager.h"
#include "game/system/OnlineTroubles.h"
#include "json/Compiler.h"
#include "json/Writer.h"
#include "tests/game/app/BootFixture.h"
#include "tests/game/net/BadServer.h"

namespace {

namespace fs = std::filesystem;
using Titles = std::vector<std::string>;

const Titles noConnection = {"No connection"};
const Titles failed = {"That did not work"};

// A server on a bad day: the test decides how it answers each request.
class BadDayTest : public BootTest {
 protected:
  BadDayTest() {
    ServeAt(server.Port());
    const std::string port = std::to_string(server.Port());
    answers["getenvironmentconfig"] =
        R"({"name": "Dev", "defaultUrl": "http://127.0.0.1", "auth": {"port": )" + port +
        R"(}, "transaction": {"port": )" + port + "}}";
    answers["OnError"] = R"({"code": 200})";
    SetVersions({});
    Device::SetBrowser({this, [this](const std::string& url) { opened = url; }});
  }
  ~BadDayTest() override { Device::SetBrowser({}); }

  // All four are "1", unless the test says otherwise.
  void SetVersions(std::initializer_list<Json::Member> changes) {
    const Json::Value result = Json::Value::Object(
        {{"AssetVersion", "1"}, {"DataVersion", "1"}, {"TransactionVersion", "1"}, {"PlatformVersion", "1"}});
    const Json::Value changed = Json::Value::Object(changes);
    for (const auto& [key, value] : changed.Members()) result.SetItem(key, value);
    answers["GetTransactionBuildVersion"] =
        Json::Writer::Write(Json::Value::Object({{"code", 200}, {"result", result}}), false);
  }

  // The first entry whose name occurs in the request answers it. If there is none, no answer comes.
  void Step(float seconds) override {
    while (const std::optional<std::string> request = server.TakeRequest()) {
      requests.push_back(*request);
      const auto isMeant = [&](const auto& answer) { return request->find(answer.first) != request->npos; };
      const auto answer = std::ranges::find_if(answers, isMeant);
      if (answer != answers.end()) server.Reply(answer->second);
    }
    BootTest::Step(seconds);
  }
  int64_t Asked(const std::string& part) const {
    return std::ranges::count_if(requests,
                                 [&](const std::string& one) { return one.find(part) != one.npos; });
  }

  // Starts the game, waits for the first pop-ups, and returns their titles.
  Titles Trouble(float seconds = 0.02f) {
    if (!OstrelApp::Instance()) Scene::Load("StartScene");
    EXPECT_TRUE(Until([] { return !SystemPopups::Open().empty(); }, seconds));
    Step(0.02f);
    return PopupTitles();
  }
  // Checks that the button restarts the game, which reaches the hub once the server works again.
  void RecoverBy(const std::string& button) {
    const ServerProcess mended("new", ServerProcess::Content::Whole);
    ServeAt(mended.Port());
    for (const char* file : {"GlobalConfig.txt", "BuildInfo.json"}) {
      fs::copy_file(folder.Path() + "/package/StreamingAssets/" + file, Device::DataFolder() + "/" + file,
                    fs::copy_options::overwrite_existing);
    }
    TapWhatSays(button);
    EXPECT_TRUE(Until(IsBooted));
    EXPECT_EQ(PopupTitles(), Titles());
  }

  BadServer server;
  std::map<std::string, std::string> answers;
  std::vector<std::string> requests;
  std::string opened;  // in the browser
};

// --- the server

TEST_F(BadDayTest, NoServer) {
  server.Refuse();
  EXPECT_EQ(Trouble(), noConnection);
  RecoverBy("Try again");
}

TEST_F(BadDayTest, AnInfoServiceThatIsBusyIsAskedElsewhereUnseen) {
  answers["GET / "] = std::exchange(answers["getenvironmentconfig"], "busy");
  Scene::Load("StartScene");
  EXPECT_TRUE(Until([this] { return Asked("GetTransactionBuildVersion") == 1; }));
  EXPECT_EQ(PopupTitles(), Titles());
}

TEST_F(BadDayTest, AServerThatHangsFromTheStart) {
  answers.clear();
  EXPECT_EQ(Trouble(1), noConnection);
  RecoverBy("Try again");
}

TEST_F(BadDayTest, AServerThatHangsOverItsVersions) {
  answers.erase("GetTransactionBuildVersion");
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([this] { return Asked("GetTransactionBuildVersion") == 1; }));
  EXPECT_EQ(Trouble(1), noConnection);
  EXPECT_GT(Asked("GetTransactionBuildVersion"), 1) << "it was asked again first";
  RecoverBy("Try again");
}

TEST_F(BadDayTest, AVersionThatIsMissing) {
  SetVersions({{"PlatformVersion", ""}});
  EXPECT_EQ(Trouble(), Titles({"Unhandled Exception", "That did not work"}));
  EXPECT_TRUE(Until([this] { return Asked("PlatformVersion") == 1; })) << "the server is told which";
  TapWhatSays("Ignore");
  RecoverBy("Try again");
}

TEST_F(BadDayTest, AVersionThatIsAPath) {
  SetVersions({{"DataVersion", "../../etc"}});
  EXPECT_EQ(Trouble(), Titles({"Unhandled Exception", "That did not work"}));
  EXPECT_EQ(Asked("manifest"), 0);
}

// --- gates

TEST_F(BadDayTest, AMaintenance) {
  answers["GetTransactionBuildVersion"] = R"({"code": 503})";
  EXPECT_EQ(Trouble(), Titles{"The Skyholm is closed for a while"});
  TapWhatSays("Try again");
  ASSERT_TRUE(Until([this] { return Asked("GetTransactionBuildVersion") == 2; }));
  TapWhatSays("Quit");
  EXPECT_TRUE(World::Quitting());
}

TEST_F(BadDayTest, AServerThatIsDownSaysNothingElse) {
  SetVersions({{"ServerDown", true}, {"HardGate", "https://store.example/ostrel"}});
  EXPECT_EQ(Trouble(), Titles{"The Skyholm is closed for a while"});
  TapWhatSays("Quit");
  EXPECT_EQ(opened, "");
  EXPECT_TRUE(World::Quitting());
}

TEST_F(BadDayTest, AGateThatEndsHere) {
  SetVersions({{"HardGate", "https://store.example/ostrel"}});
  EXPECT_EQ(Trouble(), Titles{"A new version is here"});
  TapWhatSays("To the store");
  EXPECT_EQ(opened, "https://store.example/ostrel");
  EXPECT_TRUE(World::Quitting());
  EXPECT_EQ(Asked("manifest"), 0);
}

TEST_F(BadDayTest, AGateThatCanBePassedIsShownOnce) {
  SetVersions({{"SoftGate", "https://store.example/ostrel"}});
  EXPECT_EQ(Trouble(), Titles{"A new version is here"});
  EXPECT_EQ(App().GetVersion("DataVersion"), "") << "the boot waits for the player";
  TapWhatSays("Later");
  EXPECT_TRUE(Until([this] { return Asked("manifest") == 2; }));
  App().Relaunch();
  EXPECT_TRUE(Until([this] { return Asked("manifest") == 4; }));
  EXPECT_EQ(PopupTitles(), Titles());
  EXPECT_EQ(opened, "");
}

// --- downloads

TEST_F(BadDayTest, ADownloadThatStallsFiveTimes) {
  struct Counter : Tracked, IEventListener {
    bool HandleEvent(const IEvent&) override { return ++count < 0; }
    int count = 0;
  } poor;
  answers["Assets.manifest"] = "this one comes";
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([this] { return Asked("Data.manifest") == 1 && Preferences::Has("AssetVersion"); }));
  App().GetEventManager().AddListener(&poor, NetworkManager::PoorNetworkConditionEventName);
  Step(10);
  EXPECT_EQ(poor.count, 0);
  Step(6);
  EXPECT_EQ(poor.count, 1);
  EXPECT_EQ(Trouble(1), noConnection);
  EXPECT_EQ(poor.count, 5);
  EXPECT_FALSE(Preferences::Has("DataVersion"));
  RecoverBy("Try again");
}

TEST_F(BadDayTest, AManifestThatIsDamaged) {
  answers["manifest"] = "no manifest";
  EXPECT_EQ(Trouble(), failed);
  EXPECT_FALSE(fs::exists(Device::DataFolder() + "/Data.manifest.1.Android.bin"))
      << "the next start fetches it anew";
  RecoverBy("Try again");
}

TEST_F(BadDayTest, ADiskThatIsFull) {
  answers["manifest"] = std::string(200000, 'x');
  {
    const FullDisk disk(100000);
    EXPECT_EQ(Trouble(), failed);
  }
  EXPECT_FALSE(Preferences::Has("DataVersion"));
  RecoverBy("Try again");
}

TEST_F(ServedBootTest, WithTooLittleRoomNothingIsDownloaded) {
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([] { return OstrelApp::Instance() && App().GetActivePhase(); }));
  App().GetGlobalConfig().freeDiskStorageError = int64_t{1} << 60;
  EXPECT_FALSE(Until(IsBooted));
  EXPECT_EQ(PopupTitles(), Titles{"No room left"});
  TapWhatSays("Quit");
  EXPECT_TRUE(World::Quitting());
}

// Starts the game only up to the downloads. Each call of Download runs them again.
class DownloadsTest : public BadDayTest {
 protected:
  DownloadsTest() {
    ReplaceData("GamePhases", R"(["PhaseGameInit", "PhaseEnvConfig", "PhaseGetManifestVersions",
        "PhaseDownloadVersionedManifests", "PhaseDownloadVersionedFiles", "LastTestPhase"])");
    answers["manifest"] = "a manifest";
  }
  void ListFiles() const {
    ReplaceData("VersionedFiles", R"([
        {"taskName": "News", "versionFile": "news.version", "dataFile": "news.json"},
        {"taskName": "Maps", "versionFile": "maps.version", "dataFile": "maps.json", "compiledFile": "maps.bin"}])");
  }
  bool Download() {
    requests.clear();
    if (OstrelApp::Instance()) App().Relaunch();
    if (!OstrelApp::Instance()) Scene::Load("StartScene");
    Until([this] { return !requests.empty(); });
    Until([] { return App().IsInDeepestPhase() || !SystemPopups::Open().empty(); });
    return App().IsInDeepestPhase();
  }
  static std::optional<std::string> Kept(const std::string& file) {
    return ReadFile(Device::DataFolder() + "/" + file);
  }
};

TEST_F(DownloadsTest, OnlyManifestsThatAreNewOrMissingAreFetched) {
  EXPECT_TRUE(Download());
  EXPECT_EQ(Asked("manifest"), 2);
  EXPECT_TRUE(Download());
  EXPECT_EQ(Asked("manifest"), 0);

  SetVersions({{"DataVersion", "2"}});
  EXPECT_TRUE(Download());
  EXPECT_EQ(Asked("manifest"), 1);
  EXPECT_EQ(Kept("Data.manifest.2.Android.bin"), "a manifest");
  EXPECT_EQ(Preferences::GetString("DataVersion"), "2");

  fs::remove(Device::DataFolder() + "/Data.manifest.2.Android.bin");
  answers["manifest"] = "";
  EXPECT_FALSE(Download()) << "it is asked for again, and an empty one is none";
  EXPECT_FALSE(Kept("Data.manifest.2.Android.bin"));
}

TEST_F(DownloadsTest, VersionedFilesFollowTheServer) {
  ListFiles();
  const std::string maps = Json::Compiler::Compile(Json::Value::Array({"maps"}));
  answers.insert(
      {{"news.version", "[17]"}, {"news.json", R"(["old"])"}, {"maps.version", "[3]"}, {"maps.bin", maps}});
  EXPECT_TRUE(Download());
  EXPECT_EQ(Kept("news.version"), "[17]");
  EXPECT_EQ(Kept("maps.bin"), maps);
  EXPECT_EQ(Asked("maps.json"), 0) << "the compiled form is all that it needs";

  answers["news.version"] = "[16]";
  answers["news.json"] = R"(["taken back"])";
  EXPECT_TRUE(Download());
  EXPECT_EQ(Kept("news.json"), answers["news.json"]);
  EXPECT_EQ(Asked("maps.bin"), 0);

  WriteFile(Device::DataFolder() + "/maps.version", "[3");
  WriteFile(Device::DataFolder() + "/news.json", "");
  EXPECT_TRUE(Download());
  EXPECT_EQ(Asked("maps.bin"), 1);
  EXPECT_EQ(Kept("news.json"), answers["news.json"]) << "the device had spoiled it";
}

TEST_F(DownloadsTest, AVersionedFileThatFailsKeepsItsOldVersion) {
  ListFiles();
  answers.insert({{"news.version", "[]"}, {"maps.version", "[3]"}, {"maps.bin", "maps"}});
  EXPECT_FALSE(Download());
  EXPECT_EQ(PopupTitles(), failed);

  answers["news.version"] = "[18]";
  answers["news.json"] = std::string(200000, 'x');
  const FullDisk disk(100000);
  EXPECT_FALSE(Download());
  EXPECT_EQ(PopupTitles(), failed);
  EXPECT_FALSE(Kept("news.version"));
}

// --- the login

class LoginTest : public BadDayTest {
 protected:
  void BootThrough(const std::string& phase) {
    ReplaceData("GamePhases", R"(["PhaseGameInit", "PhaseEnvConfig", ")" + phase + R"(", "LastTestPhase"])");
    Scene::Load("StartScene");
  }
};

TEST_F(LoginTest, ABanSaysHowLongItLasts) {
  const std::pair<double, const char*> cases[] = {{-1, "This account is suspended until tomorrow."},
                                                  {0.2, "This account is suspended until tomorrow."},
                                                  {1.5, "This account is suspended for up to three days."},
                                                  {3.2, "This account is suspended."}};
  BootThrough("PhaseSocialAuth");
  for (const auto& [days, text] : cases) {
    const auto expires =
        static_cast<int64_t>((static_cast<double>(Clock::UtcSeconds()) + days * 86400) * 1000);
    answers["googlePlay"] = R"({"code": 403, "message": {"error": "ACCOUNT_BANNED", "expires": )" +
                            std::to_string(expires) + "}}";
    if (OstrelApp::Instance()) App().Relaunch();
    Step(0.02f);
    ASSERT_TRUE(Until([] { return !SystemPopups::Open().empty(); }));
    EXPECT_EQ(SystemPopups::Open().back().request.body, text);
  }
  EXPECT_FALSE(App().IsInDeepestPhase());
  TapWhatSays("Quit");
  EXPECT_TRUE(World::Quitting());
}

TEST_F(LoginTest, WhoTakesOverItsErrorsHasThemAlone) {
  answers["anonymous"] = R"({"code": 400})";
  BootThrough("PhaseUserAuth");
  ASSERT_TRUE(Until([] { return OstrelApp::Instance() && App().GetActivePhase(); }));
  bool heard = false;
  App().GetOnlineTroubles().SDKErrorListenerOverride.Add(
      [&](NimbralHTTPCode, const std::string&) { heard = true; });
  EXPECT_TRUE(Until([&] { return heard; }));
  EXPECT_EQ(PopupTitles(), Titles());
}

TEST_F(LoginTest, ALoginIsTriedEveryThreeSecondsUntilItWorks) {
  answers["anonymous"] = R"({"code": 400})";
  BootThrough("PhaseUserAuth");
  ASSERT_TRUE(Until([this] { return Asked("anonymous") == 1; }, 0.001f));
  const double first = Clock::Time();
  answers["anonymous"] = R"({"code": 200, "account_id": "a", "token": "t"})";
  ASSERT_TRUE(Until([] { return !SystemPopups::Open().empty(); }, 0.001f));
  EXPECT_TRUE(Until([] { return App().IsInDeepestPhase(); }));
  EXPECT_GT(Clock::Time() - first, 2.5);
  EXPECT_EQ(Asked("anonymous"), 2);
}

}  // namespace
