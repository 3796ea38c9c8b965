#include "engine/services/Engagement.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/data/config/ExperimentManager.h"
#include "game/profile/Profile.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

// Collects everything that is logged while it exists.
struct Logbook : Tracked {
  Logbook() { Log::Listen({this, &Logbook::Hear}); }
  ~Logbook() override { Log::Unlisten({this, &Logbook::Hear}); }
  void Hear(const std::string& line, const std::string&, LogKind) { text += line + "\n"; }
  bool Has(const std::string& part) const { return text.find(part) != text.npos; }
  std::string text;
};

TEST_F(ServedBootTest, AHealthyStartWritesNoErrorAndAsksNothing) {
  Boot();
  EXPECT_EQ(problems, std::vector<std::string>());
  EXPECT_EQ(PopupTitles(), std::vector<std::string>());
  EXPECT_FALSE(App().GetCombatAITuningDataManager().Tuning().HealFilterProfileID.empty());
  EXPECT_EQ(Engagement::Started().value().userId, App().GetNetworkManager().AccountID());
  EXPECT_NE(App().GetNimbralNet().TransactionEngine().Identity().AnalyticsID, "");

  App().Relaunch();
  Step(0.02f);
  EXPECT_FALSE(IsBooted());
  EXPECT_TRUE(Until(IsBooted)) << "and once more, with everything on the device already";
  EXPECT_EQ(problems, std::vector<std::string>());

  App().GetOptionsManager().SetBool(OptionsManager::AutoPlayKey, true);
  EXPECT_TRUE(Until([] { return Preferences::Has("AutoPlay"); })) << "options are still saved";
}

TEST_F(ServedBootTest, NothingThatLogsThePlayerInIsLoggedOrShown) {
  const Logbook log;
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([] { return LabelThatSays("One moment...") != nullptr; }));
  const NimbralIdentity& identity = App().GetNimbralNet().TransactionEngine().Identity();
  EXPECT_TRUE(LabelThatSays(identity.UUID.substr(0, 8) + "-****"));
  ASSERT_TRUE(Until(IsBooted));
  EXPECT_TRUE(log.Has("Persistent dir: "));
  EXPECT_FALSE(log.Has(identity.UUID));
  EXPECT_FALSE(log.Has(identity.AuthToken));
}

TEST_F(ServedBootTest, ALongPauseEndsInARelaunch) {
  Boot();
  const auto relaunches = [this] {
    World::SetPaused(false);
    Until([] { return App().GetNetworkManager().ActiveConnectionCount() == 0; }, 0.0001f);
    return Until([] { return App().AppNeedsRestart() || !IsBooted(); }, 0.0001f);
  };
  World::SetPaused(true);
  Clock::Advance(119);
  EXPECT_FALSE(relaunches());
  Clock::Advance(80);
  App().CheckBackgroundRelaunch = false;
  EXPECT_FALSE(relaunches()) << "the player was sent away on purpose";
  App().CheckBackgroundRelaunch = true;
  EXPECT_TRUE(relaunches()) << "it counts from the same pause";
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(ServedBootTest, TheServerPlansExperiments) {
  Boot();
  std::optional<int32_t> variant;
  App().GetExperimentManager().RequestCurrentVariantForExperimentDynamic(App().GetProfile(), "Greeting", 3,
                                                                         [&](int32_t its) { variant = its; });
  EXPECT_TRUE(Until([&] { return variant.has_value(); }));
  EXPECT_GE(variant.value_or(-1), 0);
}

TEST_F(ServedBootTest, APushTokenReachesTheServer) {
  const Logbook log;
  Boot();
  AppProxy::Instance()->Owner().Send("PushNotificationsCallback",
                                     std::string(R"({"success": "true", "token": "ring-me"})"));
  EXPECT_TRUE(Until([&] { return log.Has("finished with state: TokenReceivedByServer"); }));
  EXPECT_FALSE(log.Has("ring-me"));
}

TEST_F(ServedBootTest, ARestartDoesNotWaitForWhatTheOldRunHadAsked) {
  Boot();
  App().GetProfile().SendProfileTransaction("UserController", "RateMeSeen", {}, {}, WhenRefused::Note(),
                                            true);
  EXPECT_TRUE(App().IsBusyConnecting());
  App().Relaunch();
  Step(0.02f);
  EXPECT_TRUE(Until([] { return IsBooted() && !App().IsBusyConnecting(); }));
}

// This test starts without the hub, because then the device has not played any sound yet.
TEST_F(PlayerUITest, ALostConnectionIsTakenUpAgain) {
  server.Kill();
  bool answered = false;
  App().GetProfile().SendProfileTransaction(
      "UserController", "RateMeSeen", {}, [&](const Json::Value&) { answered = true; },
      [](const Json::Value&) {}, true);
  ASSERT_TRUE(Until([] { return LabelThatSays("The connection to the server was lost.") != nullptr; }, 0.5f));
  for (int32_t seconds = 0; seconds < 120; ++seconds) Step(1);
  EXPECT_EQ(PopupTitles().size(), 1u) << "its own sound needs no server";
  server.Restart();
  server.SetSilent(true);
  TapWhatSays("Try again");
  EXPECT_TRUE(App().IsBusyConnecting()) << "or the player asks for the same once more";
  server.SetSilent(false);
  EXPECT_TRUE(Until([&] { return answered; }));
  EXPECT_FALSE(App().IsBusyConnecting());
}

TEST_F(ServedBootTest, AFailedSignInIsTriedAgainOrLeftOut) {
  GamesPlatform::SetAccepting(false);
  Preferences::SetString("Social.localUser.userName", "Runa");
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([] { return !SystemPopups::Open().empty(); }));
  EXPECT_TRUE(SystemPopups::Open().back().request.body.starts_with("Runa, "));
  TapWhatSays("Try again");
  TapWhatSays("Play without");
  EXPECT_TRUE(Until(IsBooted));
  EXPECT_FALSE(App().GetNetworkManager().Social().IsSocialPlatformAuthenticated());
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
