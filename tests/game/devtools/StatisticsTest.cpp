// The overlay with the statistics of the online services, in the running game.
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/statistics/NimbralStatsViewer.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

TEST(NimbralStatsTexts, ReadAsTheyShould) {
  const std::pair<int64_t, const char*> sizes[] = {
      {0, "0b"},          {1024, "1,024b"},        {1025, "1.0kb"}, {1536, "1.5kb"}, {1048576, "1,024.0kb"},
      {1572864, "1.5mb"}, {1LL << 52, "4,096.0tb"}};
  for (const auto& [bytes, text] : sizes) EXPECT_EQ(NimbralStatsViewer::BytesToString(bytes), text);

  const std::pair<int64_t, const char*> durations[] = {
      {0, "00:00:00"}, {52, "00:00:00.0520000"}, {-1000, "-00:00:01"}, {93784000, "1.02:03:04"}};
  for (const auto& [duration, text] : durations)
    EXPECT_EQ(NimbralStatsViewer::DurationToString(duration), text);

  EXPECT_EQ(NimbralStatsViewer::ProgressToString(0.04f), "[" + std::string(20, '_') + "]");
  EXPECT_EQ(NimbralStatsViewer::ProgressToString(1), "[" + std::string(20, '=') + "]");

  EXPECT_EQ(NimbralStatsViewer::DataToString(std::string(8192, 'x')), std::string(8192, 'x'));
  EXPECT_EQ(NimbralStatsViewer::DataToString(std::string(8193, 'x')), std::string(8189, 'x') + "...");
  EXPECT_EQ(NimbralStatsViewer::DataToString(R"({"token": "abc", "text": "a\nb"})"),
            "{\"token\": \"****\", \"text\": \"a\nb\"}");
}

struct StatisticsTest : HubTest {
  StatisticsTest() : HubTest("ready") {}
  static void Send() {
    App().GetProfile().SendProfileTransaction("UserController", "GetTransactionBuildVersion", {}, {},
                                              WhenRefused::Note());
  }
};

TEST_F(StatisticsTest, TellWhatTheGameAndItsServerSay) {
  NimbralStatsViewer::SetStatsVisisble(false);
  EXPECT_FALSE(NimbralStatsViewer::StatsVisisble());
  Json::Create<DeveloperTool>("NimbralStats")->Start(App());
  Pass(0.5f);
  Look("statistics-empty");
  Send();
  Settle();
  Pass(0.5f);
  Look("statistics");
  const auto& stats = App().GetNimbralNet().TransactionEngine().Stats();
  ASSERT_FALSE(stats.empty());
  Tap("Statistics/Row");
  Pass(0.5f);
  KeepPicture("statistics-full");
  Tap("CopyResponse");
  EXPECT_EQ(Input::Clipboard(), stats.back().responseData);

  server.SetSilent(true);
  Send();
  Send();
  Pass(1);
  Look("statistics-waiting");
  Tap("Statistics/Stop");
  server.SetSilent(false);
  ASSERT_TRUE(Until([] { return !SystemPopups::Open().empty(); })) << "a request that ends so is a lost line";
  Press(SystemPopups::Answer::Ok);
  Settle();
  Tap("WebSocket");
  Look("statistics-sockets");
  Tap("Statistics/Transaction");
  Tap("Statistics/Show");
  Look("statistics-header");
  NimbralStatsViewer::SetStatsVisisble(false);
  Pass(0.1f);
  EXPECT_TRUE(Screen::Named("CopyUUID").empty());
}

}  // namespace
