#include "game/common/OstrelApp.h"

#include "game/app/ErrorReporter.h"
#include "game/app/phases/PhaseStall.h"
#include "game/net/client/NimbralNet.h"
#include "game/system/SystemStates.h"
#include "tests/game/app/AppTest.h"

namespace {

class OstrelAppTest : public AppTest {};

TEST_F(OstrelAppTest, TheFirstSceneStartsTheOneApplication) {
  EXPECT_FALSE(OstrelApp::Instance());
  Start();
  const Ref<AppProxy> proxy = AppProxy::Instance();
  EXPECT_TRUE(App().IsInDeepestPhase());
  EXPECT_EQ(App().GetBuildNumber(), "0");

  Start();
  Frames(1);
  EXPECT_EQ(World::FindAll<AppProxy>(), std::vector<Ref<AppProxy>>{proxy}) << "a second one destroys itself";
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(OstrelAppTest, APreferenceHoldsTheStartBackOnce) {
  Preferences::SetInt("UseAppProxy", 0);
  Start();
  EXPECT_FALSE(OstrelApp::Instance());
  EXPECT_FALSE(Preferences::Has("UseAppProxy"));
}

TEST_F(OstrelAppTest, ARestartKeepsTheManagersAndMakesTheStatesAnew) {
  Start();
  const auto* options = &App().GetOptionsManager();
  const Ref<IGameState> state = App().GetGameStateManager().GetState("EmptyState");
  App().Relaunch();
  Frames(3);
  EXPECT_EQ(&App().GetOptionsManager(), options);
  EXPECT_FALSE(state);
  EXPECT_FALSE(App().IsRestarting());
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(OstrelAppTest, AnErrorIsToldOnceAndOffersARestart) {
  Start();
  for (int i = 0; i < 3; ++i) Log::Error("Broken");
  Log::Warning("Harmless");
  EXPECT_EQ(PopupTitles(), std::vector<std::string>{"Unhandled Exception"});
  EXPECT_EQ(SystemPopups::Open()[0].request.body, "Broken\n\n");
  Log::Error("Failed to instantiate 'genericerror' for popup 1");
  EXPECT_EQ(PopupTitles().size(), 1u) << "that very pop-up would have to say so";
  Press(SystemPopups::Answer::Ok);
  EXPECT_TRUE(App().AppNeedsRestart());
  Log::Error("Broken");
  EXPECT_EQ(PopupTitles().size(), 1u) << "it has been answered, and happens again";
}

TEST_F(OstrelAppTest, AReportHasThreeLinesOfTheStack) {
  EXPECT_EQ(ErrorReporter::PrepareLogMessage("Broken", "a\nb\nc\nd\ne"), "Broken\na\nb\nc\n");
}

TEST_F(OstrelAppTest, TheDeviceKeepsItsIdentityAndCanReturnToItsFirst) {
  const auto identity = [] { return App().GetNimbralNet().TransactionEngine().Identity(); };
  Start();
  const std::string first = identity().UUID;
  EXPECT_EQ(first, Device::Identifier());
  EXPECT_EQ(identity().InitialUUID, first);
  Keychain::Set("Ostrel_Current.UUID", "another");
  App().Relaunch();
  Frames(1);
  EXPECT_EQ(identity().UUID, "another");
  App().UpdateUUID("another");
  EXPECT_FALSE(App().AppNeedsRestart());
  App().UpdateUUID("a third");
  Frames(1);
  EXPECT_EQ(identity().UUID, first);
  Keychain::Set("Ostrel_Current.UUID", "");
  App().Relaunch();
  Frames(1);
  EXPECT_EQ(identity().UUID, first) << "a first start was killed between its two entries";
}

TEST_F(OstrelAppTest, OneAnswerServesAllWhoAskedTheSame) {
  Start();
  std::string retried;
  const Action<> first([&] { retried += "first "; }), second([&] { retried += "second "; });
  for (const Action<>& retry : {first, second, first, second})
    SystemPopups::Queue({.title = "Lost", .okButton = "Again", .onOk = retry});
  EXPECT_EQ(PopupTitles().size(), 1u);
  Press(SystemPopups::Answer::Ok);
  EXPECT_EQ(retried, "first second ");
}

TEST_F(OstrelAppTest, ClearingAllDataLeavesOnlyFolders) {
  Start();
  Write("data/Screenshots/one.png", "kept");
  OstrelApp::FullClearData();
  for (const auto& entry : std::filesystem::directory_iterator(Device::DataFolder()))
    EXPECT_TRUE(entry.is_directory()) << entry.path();
  EXPECT_EQ(ReadFile(Device::DataFolder() + "/Screenshots/one.png"), "kept");
  EXPECT_TRUE(World::Quitting());
}

TEST_F(OstrelAppTest, APushTokenWaitsForTheLogin) {
  Start();
  std::string token = "none yet";
  const Action<const std::any&> take(
      [&](const std::any& payload) { token = std::any_cast<std::string>(payload); });
  struct Listener : Tracked, IEventListener {
    bool HandleEvent(const IEvent&) override { return false; }
  } listener;
  App().GetEventManager().AddListener(&listener, "RegisterPushNotification");
  App().GetEventManager().OnNextEvent("RegisterPushNotification", take, this);
  AppProxy::Instance()->Owner().Send("PushNotificationsCallback",
                                     std::string(R"({"success": "true", "token": "abc"})"));
  Frames(3);
  EXPECT_EQ(token, "none yet");
  NimbralIdentity& identity = App().GetNimbralNet().TransactionEngine().Identity();
  identity.AccountId = identity.AuthToken = "player";
  Frames(3);
  EXPECT_EQ(token, "abc");
}

TEST_F(OstrelAppTest, AStallParksTheBoot) {
  Start();
  App().AssetSystemPanic("no");
  App().FinishSceneLoad();
  EXPECT_TRUE(As<PhaseStall>(App().GetActivePhase()));
  EXPECT_EQ(PopupTitles(), std::vector<std::string>{"[tf_asset_system_panic_title]"});
  Press(SystemPopups::Answer::Close);
  Frames(2);
  EXPECT_FALSE(As<PhaseStall>(App().GetActivePhase()));
}

}  // namespace
