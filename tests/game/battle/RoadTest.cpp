// From the hub into a battle, to its result and back, and everything that can go wrong on the way.
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/objects/Scene.h"
#include "game/battle/CombatSummaryState.h"
#include "game/battle/TurnBasedCombatReadyState.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/MapStateManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct RoadTest : FightTest {
  static int64_t Energy() { return App().GetProfile().GetCurrency(Currency::Energy); }
  static int32_t Wins(const char* battle = "battle_1_1") {
    return App().GetProfile().MapStateManager().GetNumBattlesCompleted(battle);
  }
  static int32_t Shards() {
    return App().GetProfile().InventoryManager().ShardInventoryData.GetItemStackCount("shard_pell");
  }

  // The results that the event service has, once the next batch of events is sent. A batch has limited space.
  std::vector<std::string> BattlesTold() {
    Pass(16);
    Settle();
    std::vector<std::string> told;
    for (const Json::Value& event : server.Events()) {
      if (event["event_name"].View() == "battle") told.push_back(event["battle_result"].Text());
    }
    return told;
  }

  // Wins, and waits for the pop-up that asks what to do with the result.
  void WinWithoutTheServer() {
    bool isOver = false;
    App().GetEventManager().OnNextEvent(BattleWords::AllCombatPerformanceEndedEventName.name,
                                        Action<>([&] { isOver = true; }), this);
    Win([&] { return isOver; });
    Settle();
  }
  void KillTheGameAndStartIt() {
    World::Reset();
    SystemPopups::Clear();
    Preferences::Reload();
    SetUp();
    Settle();
  }
};

TEST_F(RoadTest, ABattleIsPaidFoughtAndRewarded) {
  const int64_t energy = Energy();
  EnterBattle("battle_1_1");
  EXPECT_EQ(App().CurrentSceneID(), "ArenaTerrace");
  EXPECT_EQ(Energy(), energy - 6);
  ASSERT_TRUE(Chooser() && Chooser()->IsUserTeam());

  BattlesTold();
  FightOnAuto();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  const BattleResultData& results = *Model().BattleResults();
  EXPECT_TRUE(results.Conquered);
  EXPECT_EQ(results.ScriptedBattleID, "battle_1_1");
  EXPECT_EQ(results.AttackerSuperTeamID, 0);
  EXPECT_EQ(std::ranges::count(results.Rewards, "shard_pell", &Reward::ID), 1);
  EXPECT_FALSE(App().GetBattleManager().Sim() || Outposts().CurrentBattleInstance);
  EXPECT_EQ(Wins(), 1);
  EXPECT_EQ(BattlesTold(), (std::vector<std::string>{"sp_start", "sp_success"}));

  // The next battle starts directly from the summary, in the same arena.
  EnterBattle("battle_1_2");
  Lose();
  EXPECT_FALSE(Model().BattleResults()->Conquered);
  EXPECT_EQ(Wins("battle_1_2"), 0);
  ReturnToHub();
  GoHome();
}

TEST_F(RoadTest, AHeadlessBattleIsFoughtWithoutLeavingTheHubsScene) {
  Preferences::SetInt(BattleModel::HeadlessBattleTogglePrefsKey, 1);
  const std::string scene = App().CurrentSceneID();
  EnterBattle("battle_1_1");
  EXPECT_EQ(App().CurrentSceneID(), scene);
  EXPECT_TRUE(Hub());
  EXPECT_EQ(Wins(), 1);
  ReturnToHub();
  EXPECT_FALSE(App().GetFadeToColor()->IsFadedOut());
  GoHome();
}

TEST_F(RoadTest, ABattleMadeOnTheDeviceIsNeverHandedIn) {
  const Json::Value heroes = Json::Value::Array();
  for (const auto& hero : App().GetProfile().CharacterManager().OwnedCharacters())
    heroes.Append(hero->Save());
  const OutpostManager::Battle battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
      heroes, CharacterControllerType::PlayerCharacterController,
      CharacterControllerType::AICharacterControllerV2, "battle_1_1", Model().Design());
  Outposts().AddNewBattleInstance(battle);
  Outposts().LoadBattleInstances(Json::Value::Array());
  EXPECT_EQ(Outposts().GetBattleInstanceById(battle->ID), battle);

  Outposts().CurrentBattleInstance = battle;
  TurnBasedCombatReadyState::Begin(App(), battle);
  AwaitBattle();
  Win();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  EXPECT_FALSE(Outposts().CurrentBattleInstance);
  EXPECT_EQ(server.Answered("FinishBattle"), 0);
}

TEST_F(RoadTest, OfTwoStartsOneIsFoughtAndOneIsPaidBack) {
  StartBattle("battle_1_1");
  EnterBattle("battle_1_1");
  Win();
  ReturnToHub();
  EXPECT_EQ(Wins(), 1);
  EXPECT_EQ(App().GetEscrowManager().NumRefundables(), 1);
}

// --- a result is never lost

TEST_F(RoadTest, WithTheServerGoneThePlayerTriesAgainAndIsPaidOnce) {
  EnterBattle("battle_1_1");
  server.Kill();
  WinWithoutTheServer();
  ASSERT_EQ(PopupTitles(), std::vector<std::string>{"That did not work"})
      << "whatever a battle shows is fetched before it begins";
  TapWhatSays("Try again");
  ASSERT_TRUE(Says("The connection to the server was lost."));
  EXPECT_TRUE(Screen::Named("Frame/Close").empty()) << "there is nothing else to choose";
  EXPECT_EQ(SystemPopups::Open().size(), 1);
  EXPECT_EQ(State(), TurnBasedCombatState::StateKey);

  server.Restart();
  TapWhatSays("Try again");
  AwaitEnd();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  ReturnToHub();
  EXPECT_EQ(server.Answered("FinishBattle"), 1);
  EXPECT_EQ(Wins(), 1);
  EXPECT_EQ(Shards(), 10);
}

TEST_F(RoadTest, AResultThatIsRefusedIsSentAgainOrLeftBehind) {
  EnterBattle("battle_1_1");
  server.Refuse("FinishBattle");
  WinWithoutTheServer();
  ASSERT_TRUE(Says("The news has not arrived"));
  Pass(0.5f);
  Look("result-unsent");
  server.Refuse("");
  TapWhatSays("Try again");
  AwaitEnd();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  EXPECT_EQ(Wins(), 1);

  EnterBattle("battle_1_2");
  server.Refuse("FinishBattle");
  WinWithoutTheServer();
  ASSERT_TRUE(Says("Leave"));
  Pass(0.5f);
  Back();
  Await("the hub", [] { return Hub() != nullptr; });
  GoHome();
  EXPECT_EQ(Wins("battle_1_2"), 0);
  EXPECT_FALSE(App().GetBattleManager().Sim());
}

TEST_F(RoadTest, AResultThatWasLeftBehindCountsAlsoForWhoFightsOn) {
  EnterBattle("battle_1_1");
  Await("the server to know of it", [this] { return server.Answered("StartEncounter") > 0; });
  server.LimitFiles(1000);  // as if its disk were full
  WinWithoutTheServer();
  TapWhatSays("Leave");
  Await("the hub", [] { return Hub() != nullptr; });
  GoHome();
  EXPECT_EQ(Wins(), 0);
  server.LimitFiles(RLIM_INFINITY);
  EnterBattle("battle_1_2");
  Win();
  ReturnToHub();
  EXPECT_EQ(Wins(), 1);
  EXPECT_EQ(Wins("battle_1_2"), 1);
}

TEST_F(RoadTest, ABattleWaitsHoweverLongTheGameIsPutAway) {
  StartBattle("battle_1_1");
  PutAway(3600);
  AwaitBattle();
  PutAway(3600);
  Pass(1);
  ASSERT_TRUE(Chooser());
  server.SetSilent(true);
  WinWithoutTheServer();
  PutAway(100);
  server.SetSilent(false);
  AwaitEnd();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  EXPECT_EQ(Wins(), 1);

  PutAway(3600);
  Await("the hub, begun anew", IsInHub);
}

TEST_F(RoadTest, AResultOutlivesTheGame) {
  EnterBattle("battle_1_1");
  server.Kill();
  WinWithoutTheServer();
  server.Restart();
  KillTheGameAndStartIt();
  EXPECT_EQ(PopupTitles(), std::vector<std::string>{"The news has arrived"});
  EXPECT_EQ(Wins(), 1);
  EXPECT_EQ(Shards(), 10);

  KillTheGameAndStartIt();
  EXPECT_EQ(server.Answered("FinishBattle"), 1);
}

TEST_F(RoadTest, WhatWasPaidComesBackOnlyIfTheBattleNeverBegan) {
  const int64_t energy = Energy();
  EnterBattle("battle_1_1");
  Await("the escrow", [this] { return server.Answered("StartEncounter") > 0; });
  KillTheGameAndStartIt();
  EXPECT_EQ(App().GetEscrowManager().NumRefundables(), 0);
  EXPECT_EQ(Energy(), energy - 6);

  StartBattle("battle_1_1");
  Await("the way to the arena", [] { return State().empty(); });
  KillTheGameAndStartIt();
  EscrowManager& escrow = App().GetEscrowManager();
  ASSERT_EQ(escrow.NumRefundables(), 1);
  escrow.ClaimRefund(escrow.FindNextRefundableEntryId(false), {}, true);
  Settle();
  EXPECT_EQ(Energy(), energy - 6);
}

TEST_F(RoadTest, ABattleGivesWayToAnotherDevice) {
  EnterBattle("battle_1_1");
  App().GetNimbralNet().TransactionEngine().Identity().AuthToken = "of an ended session";
  App().GetEventManager().TriggerEvent(BattleWords::ChangeAutoModeEvent, true);
  Await("the pop-up", [] { return !SystemPopups::Open().empty(); });
  EXPECT_FALSE(App().GetBattleManager().BattleModel());
  Pass(3);
  problems.clear();  // an error because the start of the wave was refused
  Press(SystemPopups::Answer::Ok);
  Step(0.02f);
  ASSERT_TRUE(Until(IsInHub));
  EnterBattle("battle_1_1");
  Win();
  EXPECT_EQ(Wins(), 1);
}

// --- fifty battles in a row

struct LongRoadTest : FightTest {
  LongRoadTest() : FightTest("rich", R"({"Level": 60, "Currencies": {"Energy": 1000}})") {}

  struct Weight {
    size_t objects;
    int64_t bytes;
  };
  static size_t CountFrom(const Object& object) {
    size_t count = 1;
    for (const auto& child : object.Children()) count += CountFrom(*child);
    return count;
  }
  Weight AfterBattles(int32_t count) {
    for (int32_t battle = 0; battle < count; ++battle) {
      EnterBattle("battle_1_1");
      Win();
      ReturnToHub();
      GoHome();
    }
    Pass(30);  // until all events are sent and unused assets are unloaded
    Settle();
    Weight weight{0, Device::AllocatedMemory()};
    for (const Object* root : Scene::AllRoots()) weight.objects += CountFrom(*root);
    return weight;
  }
};

TEST_F(LongRoadTest, FiftyBattlesWeighAsMuchAsFive) {
  const Weight five = AfterBattles(5), half = AfterBattles(20), fifty = AfterBattles(25);
  EXPECT_EQ(fifty.objects, five.objects);
  // At first some caches still grow, mostly with letters for the random texts of loading screens.
  EXPECT_LT(fifty.bytes, five.bytes + five.bytes / 50);
  EXPECT_LT(fifty.bytes, half.bytes + 128 * 1024);
}

}  // namespace
