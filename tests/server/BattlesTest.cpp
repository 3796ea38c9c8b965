// Which battles the server allows, how often, and what additional ones cost.
#include "server/Database.h"
#include "server/Player.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerFixture.h"

namespace {

struct LimitedWorld {
  ChangedWorld world{R"({
    "data/ProtoDB": {
      "ScriptedBattle": {"battle_1_1": {"DailyMaximum": 2, "RefreshMaximum": 2},
                         "battle_lanternfair_1": {"DailyMaximum": 1}},
      "EventSchedule": {"schedule_lanternfair": {"SequenceID": "sequence_always"}},
      "Campaign": {"proto_campaign_lanternfair": {"Maps": [{
        "MapID": "proto_map_lanternfair", "DailyMaximum": 2, "Cooldown": 600, "MaximumResets": 2,
        "RefreshCurrencyId": "proto_currency_tempus", "RefreshCurrencyValue": 5,
        "ResetCountCurrencyId": "proto_currency_tempus", "ResetCountCurrencyValue": 20}]}}},
    "data/BattleRefreshCosts": {"battle_1_1": [{"CurrencyId": "proto_currency_tempus", "CurrencyValue": 10}]},
    "data/Moves": [{"Id": "lesson", "Synergy": "vesh", "CommonUpgrades": [{}, {}]}],
    "server/players/rich": {"Currencies": {"Energy": 500, "Tachyra": 50}}})"};
};

struct BattlesTest : LimitedWorld, ServerTest {
  BattlesTest() : ServerTest("rich", world.Path(), noon), me(LogIn("device")) {}

  Json::Value Ask(const std::string& action, const std::string& members) {
    return Do(me, "BattleController/" + action, members);
  }
  static std::string ErrorOf(const Json::Value& reply) { return reply["error"].Text(); }
  Json::Value Start(const std::string& battle) {
    return Ask("StartPvEBattle",
               R"("superteamIndex": 0, "Cost": {"Energy": 6}, "scriptedBattleID": ")" + battle + "\"");
  }
  // Returns why the server refused the fight, or "" if it took place.
  std::string Fight(const std::string& battle, const std::string& results = R"({"conquered": true})") {
    const Json::Value started = Start(battle);
    last = started["result"]["battleID"].Text();
    if (last.empty()) return ErrorOf(started);
    return ErrorOf(
        Ask("FinishBattle", R"("battleInstanceID": ")" + last + R"(", "battleResults": )" + results));
  }
  std::string Sweep(int32_t count, int32_t tickets = 1) {
    return ErrorOf(Ask("MultiAutoResolveBattle",
                       R"("battleInstanceID": "battle_1_1", "Cost": {"Energy": 6}, "AutoResolveCount": )" +
                           std::to_string(count) + R"(, "AutoResolveCost": {"Tachyra": )" +
                           std::to_string(tickets) + "}"));
  }

  const Session me;
  std::string last;
  const std::string enough = "This battle has been fought often enough today";
};

TEST_F(BattlesTest, WhatHasBeenGivenUpIsNotWon) {
  const std::string id = Start("battle_1_1")["result"]["battleID"].Text();
  Do(me, "UserController/UserInit");  // as after a restart of the game
  Do(me, "SurvivalModeController/GetSurvivalModeInfo");
  EXPECT_EQ(ErrorOf(Ask("FinishBattle",
                        R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": true})")),
            "This battle is not being fought");
}

TEST_F(BattlesTest, AFightOfAKindThatIsNoMoreStillEnds) {
  const std::string id = Start("battle_1_1")["result"]["battleID"].Text();
  server.Kill();
  Database(server.Folder() + "/players.db")
      .Run("UPDATE accounts SET state = json_set(state, '$.Hidden.Fight.Kind', 'Duel')");
  server.RestartAt(noon + 60);
  const Json::Value ended =
      Ask("FinishBattle", R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": true})");
  EXPECT_TRUE(ended["result"]["Conquered"].AsBoolean()) << ErrorOf(ended);
}

TEST_F(BattlesTest, ABattleHasItsAttemptsAndItsRefreshesForTheDay) {
  const std::string refresh = R"("battleInstanceID": "battle_1_1", "Cost": {"Tempus": 10})";
  EXPECT_EQ(Fight("battle_1_1", R"({"conquered": false})"), "");
  EXPECT_EQ(ErrorOf(Ask("RefreshBattle", refresh)), "There are attempts left");
  EXPECT_EQ(Fight("battle_1_1", R"({"conquered": true, "deathNumber": 1})"), "");
  EXPECT_EQ(Write(Start("battle_1_1")["requirements"]), R"([{"string":"Attempts left today","value":"0"}])");

  EXPECT_EQ(Write(Ask("RefreshBattle", refresh)["result"]),
            R"({"RefreshCount":1,"BattleFought":2,"BattleInstanceID":"battle_1_1"})");
  EXPECT_EQ(Sweep(1), "This battle has not been won with all its stars");
  EXPECT_EQ(Fight("battle_1_1"), "");
  EXPECT_EQ(Sweep(2), enough);
  EXPECT_EQ(Sweep(1, 0), "The price has changed");
  EXPECT_NE(Sweep(-1), "");
  EXPECT_EQ(Sweep(1), "");

  EXPECT_EQ(ErrorOf(Ask("RefreshBattle", refresh)), "") << "the last price holds on";
  EXPECT_EQ(Sweep(2), "");
  EXPECT_EQ(ErrorOf(Ask("RefreshBattle", refresh)), "No more can be bought today");

  server.RestartAt(StartOfDay(noon) + secondsPerDay);
  EXPECT_EQ(Write(Ask("GetCooldownData", refresh)["result"]),
            R"({"RefreshCount":0,"BattleFought":0,"BattleInstanceID":"battle_1_1"})");
}

TEST_F(BattlesTest, AChapterCountsItsBattlesTogetherAndRests) {
  const std::string fair = "battle_lanternfair_1", map = R"("mapSetId": "proto_map_lanternfair")";
  const std::string refresh = map + R"(, "Cost": {"Tempus": 5})", reset = map + R"(, "Cost": {"Tempus": 20})";
  EXPECT_EQ(ErrorOf(Ask("RefreshMap", refresh)), "This map is not resting");
  EXPECT_EQ(Fight(fair), "");
  EXPECT_GE(Ask("GetMapCooldownData", map)["result"]["CooldownEndTime"].AsLong(), noon + 600);
  EXPECT_EQ(Fight(fair), "This map is resting");
  EXPECT_EQ(ErrorOf(Ask("ResetMapBattleCount", reset)), "There are attempts left");
  EXPECT_EQ(ErrorOf(Ask("RefreshMap", refresh)), "");

  const Json::Value unmet = Start("battle_lanternfair_2")["requirements"];
  EXPECT_EQ(unmet.Size(), 2) << "four heroes, and a bruiser among them";
  EXPECT_FALSE(unmet[0]["value"].IsEmpty());
  EXPECT_EQ(Fight(fair), "") << "its own limit does not hold";
  EXPECT_EQ(Fight(fair), enough);
  EXPECT_EQ(
      Write(Ask("ResetMapBattleCount", reset)["result"]),
      R"({"MapSetId":"proto_map_lanternfair","DailyBattlesFought":0,"CooldownEndTime":0,"ResetCount":2})");
  EXPECT_EQ(Fight(fair), "");
  EXPECT_EQ(ErrorOf(Ask("RefreshMap", refresh)), "No more can be bought today");
  server.RestartAt(noon + 3600);
  EXPECT_EQ(Fight(fair), "");
}

TEST_F(BattlesTest, TheLastBattleCanBeLookedAtAgain) {
  Fight("battle_1_1", R"({"battleReplayData": "moves"})");
  EXPECT_EQ(Ask("LoadBattleReplay", R"("battleReplayId": ")" + last + "\"")["result"]["Replay"].Text(),
            "moves");
  EXPECT_EQ(ErrorOf(Ask("LoadBattleReplay", R"("battleReplayId": "other")")), "There is no such replay");
}

TEST_F(BattlesTest, PresentsAreOnlyForATestServer) {
  EXPECT_EQ(Do(me, "DebugController/GiveCurrency")["code"].AsInt(), 404);
  server.RestartWithDebugController();
  Json::Value reply;
  for (const char* action : {"GiveCurrency", "UnlockCharacters", "GiveCharacterShards", "GiveMaterials",
                             "GiveXPItems", "MaxCharacters", "LevelUpSkills"}) {
    reply = Do(me, std::string("DebugController/") + action,
               R"("amount": 1100, "Characters": ["ashka", "vesh"])");
    EXPECT_EQ(reply["code"].AsInt(), 200) << action;
  }
  const Json::Value user = reply["user"], heroes = user["CharacterData"]["OwnedCharacters"];
  EXPECT_EQ(user["ProfileData"]["Currencies"]["Tempus"].AsInt(), 1100000);
  EXPECT_EQ(user["InventoryData"]["Shards"]["shard_ashka"].AsInt(), 1600);
  EXPECT_EQ(user["InventoryData"]["XPItems"]["xpitem_page"].AsInt(), 1200);
  EXPECT_EQ(user["InventoryData"]["GearMaterials"][0]["NUM"].AsInt(), 1500);
  ASSERT_EQ(heroes.Size(), 7);
  EXPECT_NE(Write(heroes[6]["MoveUpgrades"]).find(R"("MoveId":"lesson","CommonLevel":2)"), std::string::npos);
  EXPECT_EQ(ErrorOf(Do(me, "CharacterController/RankUp", R"("CharacterProtoId": "vesh")")),
            "This hero has the highest rank");
}

}  // namespace
