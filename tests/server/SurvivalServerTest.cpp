// What the server remembers about the long table between two tries.
#include "tests/server/ServerFixture.h"

namespace {

struct SurvivalServerTest : ServerTest {
  SurvivalServerTest() : ServerTest("ready", "", 1798113600) {}

  Json::Value Ask(const std::string& action, const std::string& members = "") {
    return Do(me, "SurvivalModeController/" + action, members)["result"];
  }
  Json::Value Threat(int32_t node) {
    return Ask("GetSurvivalModeInfo")["userData"]["nodes"][node]["battleInstance"];
  }
  // `health` is that of the wave that was fought last, such as {{"e3", 5}, {"e4", 0}}.
  void Lose(int32_t node, const std::map<std::string, int32_t>& health, const std::string& ours = "{}") {
    const Json::Value battle =
        Ask("StartBattle", R"("nodeIndex": )" + std::to_string(node))["battleInstance"];
    const Json::Value statuses = Json::Value::Object();
    for (const auto& [enemy, left] : health) {
      statuses.SetItem(enemy, Json::Value::Object({{"health", left},
                                                   {"maxHealth", 100},
                                                   {"hasBeenDead", left == 0},
                                                   {"abilityCooldowns", Json::Value::Object()}}));
    }
    Do(me, "BattleController/FinishBattle",
       R"("battleInstanceID": ")" + battle["ID"].Text() +
           R"(", "battleResults": {"conquered": false, "attackCharacterStatus": )" + ours +
           R"(, "defendCharacterStatus": )" + Write(statuses) + "}");
  }

  const Session me = LogIn("me");
};

TEST_F(SurvivalServerTest, WhatWasDoneToTheEnemiesStaysThroughAllWaves) {
  const Json::Value user = Do(me, "UserController/UserInit")["user"];
  Ask("UpdateTeam", R"("team": [")" + user["CharacterData"]["OwnedCharacters"][0]["ID"].Text() + "\"]");
  int32_t node = 0;
  while (Threat(node)["Encounters"].Size() < 2) ASSERT_LT(++node, 8) << "no threat has two waves today";
  const auto enemy = [waves = Threat(node)["Encounters"]](int32_t wave, int32_t place) {
    return waves[wave]["Defenders"][place]["CharacterID"].Text();
  };
  const std::string first = enemy(0, 0), second = enemy(0, 1), third = enemy(1, 0), fourth = enemy(1, 1);
  const auto left = [&](const std::string& one) {
    return Threat(node)["DefenderCharacterStatus"][one]["health"].AsInt();
  };

  Lose(node, {{first, 0}, {second, 40}});
  EXPECT_EQ(Threat(node)["Encounters"].Size(), 2);
  EXPECT_EQ(left(second), 40);
  Lose(node, {{third, 5}, {fourth, 0}});
  EXPECT_EQ(Threat(node)["Encounters"].Size(), 1) << "nobody stands in the first wave any more";
  EXPECT_EQ(left(second), 0);
  EXPECT_EQ(left(third), 5);
  Lose(node, {{third, 5}, {fourth, 0}});
  EXPECT_EQ(Threat(node)["Encounters"].Size(), 1);
  EXPECT_EQ(left(third), 5);
}

TEST_F(SurvivalServerTest, NobodyComesHomeFromALostFightBetterThanTheyWent) {
  const std::string hero =
      Do(me, "UserController/UserInit")["user"]["CharacterData"]["OwnedCharacters"][0]["ID"].Text();
  Ask("UpdateTeam", R"("team": [")" + hero + "\"]");
  for (const char* health : {"30", "60"}) {
    Lose(0, {},
         R"({")" + hero + R"(": {"health": )" + health +
             R"(, "maxHealth": 100, "shields": 9, "speed": 500, "hasBeenDead": false, "abilityCooldowns": {}}})");
    const Json::Value kept = Ask("GetSurvivalModeInfo")["userData"]["playerData"]["allCharacters"][hero];
    EXPECT_EQ(kept["health"].AsInt(), 30);
    EXPECT_EQ(kept["shields"].AsInt(), 0);
    EXPECT_EQ(kept["speed"].AsInt(), 0);
  }
}

// The next day, all heroes are healed.
TEST_F(SurvivalServerTest, AFightThatWasLeftIsToldOnItsDayOnly) {
  const Json::Value heroes = Do(me, "UserController/UserInit")["user"]["CharacterData"]["OwnedCharacters"];
  const auto leaveAFight = [&](int32_t hero) {
    Ask("UpdateTeam", R"("team": [")" + heroes[hero]["ID"].Text() + "\"]");
    const Json::Value battle = Ask("StartBattle", R"("nodeIndex": 0)")["battleInstance"];
    Do(me, "EscrowController/StartEncounter", R"("battleId": ")" + battle["ID"].Text() + '"');
  };
  const auto told = [&] {
    Do(me, "UserController/UserInit");
    return Ask("GetSurvivalModeInfo")["userData"]["abandonedBattleResults"].Size();
  };
  leaveAFight(0);
  EXPECT_EQ(told(), 1);
  leaveAFight(1);
  server.RestartAt(1798113600 + 86400);
  EXPECT_EQ(told(), 0);
}

TEST_F(SurvivalServerTest, EachNewBeginningAndEachDayBringsOtherThreats) {
  const auto threat = [&] { return Ask("GetSurvivalModeInfo")["userData"]["nodes"][0]["threatId"].Text(); };
  server.RestartWithDebugController();
  Do(me, "DebugController/GiveCurrency");
  const std::string first = threat();
  Ask("PerformPaidReset", R"("numResetsMade": 0)");
  const std::string second = threat();
  EXPECT_NE(second, first);
  server.RestartAt(1798113600 + 3 * 86400);
  EXPECT_NE(threat(), second) << "also after some days without a visit";
}

// Missions that ask for victories count those at the long table, in the arena and in the campaign.
TEST_F(SurvivalServerTest, EveryVictoryCountsForTheBoard) {
  const Json::Value user = Do(me, "UserController/UserInit")["user"];
  const std::string arena = R"("eventId": "proto_pvpeventdata_default_weekly_tournament")";
  const auto finish = [&](const Json::Value& battle) {
    return Do(me, "BattleController/FinishBattle",
              R"("battleInstanceID": ")" + battle["ID"].Text() +
                  R"(", "battleResults": {"conquered": true, "deathNumber": 0})")["user"]["MissionData"];
  };
  Ask("UpdateTeam", R"("team": [")" + user["CharacterData"]["OwnedCharacters"][0]["ID"].Text() + "\"]");
  Json::Value board = finish(Ask("StartBattle", R"("nodeIndex": 0)")["battleInstance"]);
  EXPECT_EQ(board["mission_daily_battles"]["storedGoalProgress"][0].AsInt(), 1);
  EXPECT_EQ(board["mission_daily_stars"]["state"].Text(), "Collectable") << "nobody was lost";

  const Json::Value match = Do(me, "PvPMatchController/GetNewMatchList", arena)["result"]["matches"][0];
  board = finish(Do(me, "PvPMatchController/StartBattle",
                    arena + R"(, "superteamIndex": 0, "Cost": {"Stamina": 3}, "battleInstanceId": ")" +
                        match["battleInstance"]["ID"].Text() + '"')["result"]["battleInstance"]);
  EXPECT_EQ(board["mission_daily_battles"]["storedGoalProgress"][0].AsInt(), 2);
}

}  // namespace
