#include "engine/drawing/Quality.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/FileUtils.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "tests/engine/LocalServer.h"
#include "tests/game/app/BootFixture.h"

namespace {

// The whole game with its server, but the files come from another server, which can fail.
class BundleDownloadTest : public BootTest {
 protected:
  BundleDownloadTest() {
    ServeAt(server.Port());
    const std::string config = "package/StreamingAssets/GlobalConfig.txt";
    std::string text = ReadFile(folder.Path() + "/" + config).value();
    const std::string usual = server.Url().substr(7), bad = files.Address().substr(7);
    for (size_t at = 0; (at = text.find(usual, at)) != text.npos;) text.replace(at, usual.size(), bad);
    Write(config, text);
  }

  // The player sees a message and taps on its button. Once the problem is fixed, the game starts.
  void ExpectAWayOn(const std::function<void()>& mend) {
    Scene::Load("StartScene");
    ASSERT_TRUE(Until([] { return !PopupTitles().empty(); }));
    for (int i = 0; i < 20; ++i) Step(0.02f);
    const SystemPopups::Popup first = SystemPopups::Open().front();
    EXPECT_EQ(PopupTitles(), std::vector<std::string>{"Something is missing"});
    EXPECT_EQ(problems, std::vector<std::string>()) << "the player has been told";
    EXPECT_FALSE(IsBooted());
    EXPECT_TRUE(Until([] { return Folder(Device::CacheFolder()).Names().empty(); }))
        << "no half file is kept";
    mend();
    SystemPopups::Press(first.id, SystemPopups::Answer::Ok);
    EXPECT_TRUE(Until(IsBooted));
    EXPECT_EQ(problems, std::vector<std::string>());
  }

  enum class Day { Good, Cut, CutOnce, WrongByte };
  std::atomic<Day> day = Day::Good;
  std::mutex cutting;  // each request runs on its own thread
  std::set<std::string> cutBefore;
  const std::string delivery = [this] {
    FileUtils::CopyDirectories(built + "/Delivery", folder.Path() + "/delivery");
    return folder.Path() + "/delivery";
  }();
  ServerProcess server{"new", ServerProcess::Content::Whole, delivery};
  LocalServer files{[this](const LocalServer::Request& request) {
    const std::optional<std::string> bytes = ReadFile(delivery + request.path);
    LocalServer::Reply reply{.status = bytes ? 200 : 404, .body = bytes.value_or("")};
    const bool isBundle = request.path.find(".manifest.") == std::string::npos;
    const std::lock_guard guard(cutting);
    if (day == Day::CutOnce && isBundle && cutBefore.insert(request.path).second)
      reply.cutAfter = reply.body.size() / 2;
    if (request.path.find("/GameData/") == std::string::npos) return reply;
    if (day == Day::Cut) reply.cutAfter = reply.body.size() / 2;
    if (day == Day::WrongByte) reply.body[reply.body.size() / 2] ^= 1;
    return reply;
  }};
};

TEST_F(BundleDownloadTest, ALineThatBreaksInTheMiddle) {
  day = Day::Cut;
  ExpectAWayOn([this] { day = Day::Good; });
}

TEST_F(BundleDownloadTest, ALineThatBreaksOnceForEachBundleIsNotSeen) {
  day = Day::CutOnce;
  Scene::Load("StartScene");
  EXPECT_TRUE(Until(IsBooted));
  const std::vector<std::string> asked = files.Paths();
  EXPECT_GT(asked.size(), std::set(asked.begin(), asked.end()).size());
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(BundleDownloadTest, ABundleWithOneWrongByte) {
  day = Day::WrongByte;
  ExpectAWayOn([this] { day = Day::Good; });
}

TEST_F(BundleDownloadTest, ADiskThatFillsUp) {
  std::optional<FullDisk> disk(std::filesystem::file_size(delivery + "/22/GameData/Android/data") - 1);
  ExpectAWayOn([&] { disk.reset(); });
}

// The server names a version whose bundle no longer exists when the game asks for it.
TEST_F(BundleDownloadTest, AVersionThatChangesWhileLoading) {
  const std::string versionFile = delivery + "/data.version.json", now = ReadFile(versionFile).value();
  const std::string version = Json::Parser::Parse(now)["DataVersion"].Text();
  const std::string manifests = delivery + "/Data/Manifest/22/Data.manifest.";
  const Json::Value old = Json::Parser::ParseFile(manifests + version + ".Android.txt");
  old["bundles"]["data"].SetItem("hash", "gone");
  WriteFile(manifests + "old.Android.bin", Json::Compiler::Compile(old));
  WriteFile(versionFile, R"({"DataVersion": "old"})");

  ExpectAWayOn([&] { WriteFile(versionFile, now); });
  EXPECT_EQ(App().GetVersion("DataVersion"), version);
}

TEST_F(BootTest, ASecondStartDownloadsNothingUnlessTheDeviceHasSpoiledAFile) {
  ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  ReplaceData("AndroidBundlesToPreload", "[]");  // the game checks such files only when it uses them
  size_t before = 0;
  const auto downloadsUpToTheHub = [&] {
    World::Reset();
    Scene::Load("StartScene");
    EXPECT_TRUE(Until([] { return IsBooted() && App().IsInDeepestPhase() && !App().IsBusyConnecting(); }));
    int quietFrames = 0;  // music and sounds are loaded later
    EXPECT_TRUE(
        Until([&] { return (quietFrames = WebRequest::AnyUnderWay() ? 0 : quietFrames + 1) == 100; }));
    const std::string log = server.Log();
    int count = 0;
    for (size_t at = before; (at = log.find("\ndownload ", at)) != log.npos; ++at) ++count;
    before = log.size() - 1;
    return count;
  };
  EXPECT_GE(downloadsUpToTheHub(), 3) << "two manifests and the data";
  EXPECT_EQ(downloadsUpToTheHub(), 0);

  const std::vector<std::string> kept = Folder(Device::CacheFolder()).Names();
  for (const std::string& file : kept) std::filesystem::resize_file(Device::CacheFolder() + "/" + file, 1000);
  EXPECT_EQ(downloadsUpToTheHub(), std::ssize(kept));
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(BootTest, WithLittleMemoryThePlayerIsAskedAndThePicturesArePlain) {
  ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  const auto question = [] { return World::FindFirst<GenericConfirmController>(); };
  const auto levelWith = [&](int32_t megabytes) {
    Device::SetMemoryMegabytes(megabytes);
    World::Reset();
    Scene::Load("StartScene");
    EXPECT_TRUE(Until(IsBooted)) << "loading does not wait for the answer";
    for (int i = 0; i < 50; ++i) Step(0.02f);
    Device::SetMemoryMegabytes(std::nullopt);
    return App().GetQualitySettingsManager().QualitySettingsLevel();
  };
  EXPECT_NE(levelWith(922), "androidlow");
  EXPECT_FALSE(question());

  EXPECT_EQ(levelWith(900), "androidlow");
  ASSERT_TRUE(question());
  question()->HandleCancel();
  EXPECT_TRUE(Until([&] { return !question(); }));
  EXPECT_FALSE(World::Quitting());

  levelWith(900);
  question()->HandleOk();
  EXPECT_TRUE(World::Quitting());
  Quality::Set({});
}

}  // namespace
