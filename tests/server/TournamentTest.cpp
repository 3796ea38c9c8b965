// The arena: players who fight against each other's teams, the server's rivals, and what happens each week.
#include "server/Player.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerFixture.h"

namespace {

constexpr int64_t monday = 1767225600 + 4 * secondsPerDay;  // in the first cycle

struct GenerousWorld {
  // All players are among the first hundred of the rehearsal.
  ChangedWorld world{
      R"({"data/ProtoDB": {"PvPEventData": {"pvpevent_rehearsal": {"initialPoints": 5000}}}})"};
};

struct TournamentTest : GenerousWorld, ServerTest {
  TournamentTest() : ServerTest("ready", world.Path(), monday) {}

  static constexpr const char* event = R"("eventId": "proto_pvpeventdata_default_weekly_tournament")";
  Session Join(const std::string& name) {
    const Session session = LogIn(name);
    Do(session, "UserController/UserInit", R"("profileName": ")" + name + '"');
    return session;
  }
  Json::Value Ask(const Session& session, const std::string& action, const std::string& members = "") {
    const Json::Value reply = Do(session, action, event + (members.empty() ? "" : ", " + members));
    EXPECT_EQ(reply["code"].AsInt(), 200) << action << ": " << reply["error"].Text();
    return reply["result"];
  }
  Json::Value Offered(const Session& session) {
    Ask(session, "PvPMatchController/GetMatchData");
    return Ask(session, "PvPMatchController/GetNewMatchList")["matches"];
  }
  static Json::Value Against(const Json::Value& matches, const std::string& name) {
    for (const Json::Value match : matches.Elements()) {
      if (match["battleInstance"]["DefenderUserName"].View() == name) return match["battleInstance"];
    }
    return {};
  }
  Json::Value Fight(const Session& session, const std::string& action, const Json::Value& battle, bool wins,
                    int32_t team = 0) {
    const std::string id = battle["ID"].Text();
    const Json::Value started = Ask(session, action,
                                    R"("battleInstanceId": ")" + id + R"(", "superteamIndex": )" +
                                        std::to_string(team) + R"(, "Cost": {"Stamina": 3})");
    EXPECT_FALSE(started["battleInstance"].IsNull()) << Write(started["error"]);
    return Ask(session, "BattleController/FinishBattle",
               R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": )" +
                   (wins ? "true" : "false") + R"(, "deathNumber": 1})");
  }
  // The trophies for a victory with two stars, which is how Fight wins.
  static int64_t Promised(const Json::Value& offer) {
    for (const Json::Value reward : offer["rewards"].Elements()) {
      if (reward["ID"].View() == "proto_currency_victorypoints")
        return reward["Amount"].AsLong() + offer["bonusPoints"][0].AsLong() +
               offer["bonusPoints"][1].AsLong();
    }
    return 0;
  }
  int64_t Trophies(const Session& session) {
    return Ask(session, "PvPMatchController/GetMatchData")["trophyCount"].AsLong();
  }
};

TEST_F(TournamentTest, TwoPlayersFightAndTakeRevenge) {
  const Session ada = Join("Ada"), ben = Join("Ben");
  const Json::Value battle = Against(Offered(ada), "Ben");
  ASSERT_FALSE(battle.IsNull()) << "whoever plays here is an opponent";
  Json::Value verdict = Fight(ada, "PvPMatchController/StartBattle", battle, true);
  const int64_t favorites = verdict["AttackerCharacterBonusPointGain"].AsLong();
  EXPECT_EQ(verdict["AttackerVictoryPointCount"].AsLong() + favorites, Trophies(ada));
  EXPECT_EQ(verdict["AttackerVictoryPointGain"].AsLong() + favorites, Trophies(ada));
  EXPECT_EQ(verdict["AttackerVictoryPointBonusList"].Size(), 3);
  const std::string again = R"("superteamIndex": 0, "Cost": {"Stamina": 3}, "battleInstanceId": ")";
  EXPECT_EQ(
      Do(ada, "PvPMatchController/StartBattle", event + (", " + again) + battle["ID"].Text() + '"')["error"]
          .Text(),
      "This opponent has been beaten");

  Json::Value log = Ask(ben, "PvPMatchController/GetBattleLogData");
  ASSERT_EQ(log.Size(), 1);
  EXPECT_TRUE(log[0]["Defeated"].AsBoolean());
  EXPECT_EQ(log[0]["OpponentName"].Text(), "Ada");
  verdict = Fight(ben, "BattleLogController/StartRevenge", log[0]["RevengeBattleInstance"], true);
  EXPECT_EQ(verdict["AttackerVictoryPointGain"].AsLong(), Promised(log[0]["RevengeOffer"]));
  EXPECT_LT(verdict["DefenderVictoryPointGain"].AsLong(), 0);
  const Json::Value seen =
      Ask(ben, "UserController/InspectProfile", R"("OtherUserID": ")" + ada.account + '"');
  EXPECT_EQ(seen["ProfileData"]["Currencies"]["VictoryPoints"].AsLong(), Trophies(ada))
      << "not as of her last visit";
  log = Ask(ben, "PvPMatchController/GetBattleLogData");
  EXPECT_TRUE(log[0]["RevengeWon"].AsBoolean());
  EXPECT_EQ(log[0]["OpponentTrophies"].AsLong(), Trophies(ada));
  for (const Json::Value match : Ask(ada, "PvPMatchController/GetMatchData")["matches"].Elements()) {
    if (!match["cleared"].AsBoolean()) continue;
    EXPECT_EQ(match["opponentTrophies"].AsLong(), Trophies(ben)) << "with what he has won since then";
  }
  EXPECT_EQ(Ask(ada, "PvPMatchController/GetBattleLogData").Size(), 1) << "and so it goes on";
}

TEST_F(TournamentTest, AVictoryPaysWhatWasOfferedWhoeverGoes) {
  const Session ada = Join("Ada");
  const Json::Value heroes = Do(ada, "UserController/UserInit")["user"]["CharacterData"]["OwnedCharacters"];
  const auto place = [&](int32_t hero) {
    return R"({"characterId": ")" + heroes[hero]["ID"].Text() + R"("})";
  };
  Do(ada, "SuperteamsController/UpdateSuperteams",
     R"("SuperTeam": [[)" + place(0) + "], [" + place(0) + ", " + place(1) + ", " + place(2) + "]]");
  EXPECT_GE(Offered(ada)[4]["battleInstance"]["DefenderCharacterData"].Size(), 3)
      << "who hides the strong ones in the second team meets no weaker opponents";
  server.RestartAt(monday + secondsPerDay);  // by then, the opponents have won trophies elsewhere
  const Json::Value matches = Ask(ada, "PvPMatchController/GetMatchData")["matches"];
  for (const int32_t team : {0, 1}) {
    const Json::Value match = matches[team + 2];
    const Json::Value verdict =
        Fight(ada, "PvPMatchController/StartBattle", match["battleInstance"], true, team);
    EXPECT_EQ(verdict["AttackerVictoryPointGain"].AsLong(), Promised(match)) << "with team " << team;
    EXPECT_EQ(match["opponentTrophies"].AsLong() + verdict["DefenderVictoryPointGain"].AsLong(),
              verdict["DefenderVictoryPointCount"].AsLong());
    const Json::Value beaten = Ask(ada, "PvPMatchController/GetMatchData")["matches"][team + 2];
    EXPECT_EQ(beaten["opponentTrophies"].AsLong(), verdict["DefenderVictoryPointCount"].AsLong());
  }
}

TEST_F(TournamentTest, FavoritesPayNothingWhereTheVariablesSwitchThemOff) {
  WriteFile(world.Path() + "/server/RuntimeVars.json", "{}", 0644, false);
  server.RestartAt(monday);
  const Session ada = Join("Ada");
  const Json::Value verdict =
      Fight(ada, "PvPMatchController/StartBattle", Offered(ada)[0]["battleInstance"], true);
  EXPECT_EQ(verdict["AttackerCharacterBonusPointGain"].AsInt(), 0);
}

TEST_F(TournamentTest, ABeginnerMeetsNoVeteran) {
  server.RestartWithDebugController();
  const Session ada = Join("Ada"), ben = Join("Ben");
  Join("Cleo");
  Do(ben, "DebugController/MaxCharacters");
  const Json::Value matches = Offered(ada);
  EXPECT_TRUE(Against(matches, "Ben").IsNull());
  EXPECT_FALSE(Against(matches, "Cleo").IsNull());
  const Json::Value paid = Ask(ada, "PvPMatchController/GetNewMatchList", R"("Cost": {"Stamina": 3})");
  EXPECT_TRUE(Against(paid["matches"], "Cleo").IsNull()) << "these are to be others";
  Offered(ben);
  const Json::Value strong =
      Ask(ben, "PvPMatchController/GetNewMatchList", R"("Cost": {"Stamina": 3})")["matches"];
  for (const Json::Value match : strong.Elements())
    EXPECT_GT(match["battleInstance"]["DefenderLevel"].AsInt(), 20) << "nor a veteran a beginner";
}

// Heroes in plate armor cannot enter the rehearsal, so the audience must not favor them.
TEST_F(TournamentTest, TheAudienceLikesOnlyWhoMayEnter) {
  const Session ada = Join("Ada");
  for (int64_t day = 0; day < 8; day += 2) {
    server.RestartAt(monday + day * secondsPerDay);
    const Json::Value reply = Do(ada, "UserController/GetBonusPvpSchedules");
    ASSERT_EQ(reply["result"]["schedules"].Size(), 6) << Write(reply);
    for (const Json::Value schedule : reply["result"]["schedules"].Elements()) {
      if (schedule["campaignId"].View() != "proto_campaign_rehearsal") continue;
      const std::string heroes = Write(schedule["characters"]);
      EXPECT_TRUE(heroes.find("brannoch") == heroes.npos && heroes.find("ysolde") == heroes.npos) << heroes;
    }
  }
}

TEST_F(TournamentTest, RivalsOfEveryStrengthAreThereAndAttack) {
  const Session ada = Join("Ada");
  const Json::Value matches = Offered(ada);
  ASSERT_EQ(matches.Size(), 5);
  Fight(ada, "PvPMatchController/StartBattle", matches[0]["battleInstance"], false);
  EXPECT_EQ(Trophies(ada), 0) << "who has none cannot lose any";
  EXPECT_NE(Ask(ada, "PvPMatchController/GetMatchData")["matches"][0]["battleInstance"]["ID"].View(),
            matches[0]["battleInstance"]["ID"].View())
      << "another try is another battle";
  const std::string others =
      Write(Ask(ada, "PvPMatchController/GetNewMatchList", R"("Cost": {"Stamina": 3})")["matches"]);
  for (const Json::Value match : matches.Elements())
    EXPECT_EQ(others.find(Write(match["battleInstance"]["DefenderUserID"])), std::string::npos) << others;

  const Json::Value top = Ask(ada, "RollingLeaderboardController/GetTop100");
  EXPECT_EQ(top["top100"].Size(), 100);
  EXPECT_EQ(top["playerRank"].AsInt(), 241);
  for (int64_t day = 1; Ask(ada, "PvPMatchController/GetBattleLogData").IsEmpty(); ++day) {
    ASSERT_LT(day, 20) << "nobody ever attacks";
    server.RestartAt(monday + day * secondsPerDay);
  }
}

TEST_F(TournamentTest, TheWeekEndsWithALetterAndANewBeginning) {
  const Session ada = Join("Ada");
  Fight(ada, "PvPMatchController/StartBattle", Offered(ada)[0]["battleInstance"], true);
  ASSERT_GT(Trophies(ada), 0);
  server.RestartAt(monday + 7 * secondsPerDay);
  EXPECT_EQ(Trophies(ada), 0);
  EXPECT_TRUE(Ask(ada, "PvPMatchController/GetMatchData")["matches"].IsEmpty());
  const Json::Value letters = Do(ada, "InboxController/GetMessages")["result"];
  EXPECT_NE(Write(letters).find("PvPLeagueClaim"), std::string::npos) << Write(letters);
  EXPECT_NE(Write(letters).find(R"("from":"arena_name")"), std::string::npos) << "of which tournament";
}

TEST_F(TournamentTest, APrizeThatWasNotCollectedComesWithTheLetter) {
  const Session ada = Join("Ada");
  const Json::Value matches = Offered(ada);
  for (int32_t match = 0; match < matches.Size(); ++match) {
    server.RestartAt(monday + match * secondsPerDay / 2);  // so that there is enough stamina
    Fight(ada, "PvPMatchController/StartBattle", matches[match]["battleInstance"], true);
  }
  server.RestartAt(monday + 7 * secondsPerDay);
  Do(ada, "UserController/UserInit");
  const std::string letters = Write(Do(ada, "InboxController/GetMessages")["result"]);
  EXPECT_NE(letters.find("proto_currency_tempus"), std::string::npos) << letters;
}

TEST_F(TournamentTest, TheFirstHundredCollectAPrizeOnce) {
  const Session ada = Join("Ada");
  const std::string rehearsal = R"("eventId": "pvpevent_rehearsal")";
  EXPECT_EQ(Do(ada, "PvPMatchController/GetMatchData", rehearsal)["result"]["rank"].AsInt(), 1);
  server.RestartAt(monday + 7 * secondsPerDay);
  const Json::Value user = Do(ada, "UserController/UserInit")["user"];
  const std::string id = R"("LeaderboardId": ")" + user["Leaderboards"]["expired"][0]["id"].Text() + '"';
  EXPECT_EQ(Do(ada, "LeaderboardController/ClaimReward", id)["result"]["rewards"].Size(), 1);
  EXPECT_EQ(Do(ada, "LeaderboardController/ClaimReward", id)["code"].AsInt(), 409);
}

TEST_F(TournamentTest, OnlyTheDefendingTeamIsShownToOthers) {
  const Session ada = Join("Ada"), ben = Join("Ben");
  const Json::Value seen =
      Ask(ada, "UserController/InspectPvPProfile", R"("OtherUserID": ")" + ben.account + '"');
  EXPECT_EQ(seen["ProfileData"].MemberNames(), (std::vector<std::string>{"Name", "Level", "Currencies"}));
  EXPECT_EQ(seen["CharacterData"]["OwnedCharacters"].Size(), 3);
  EXPECT_EQ(Ask(ada, "UserController/InspectPvPProfile", R"("OtherUserID": "rival-3")")["error"].Text(), "");
}

TEST_F(TournamentTest, ANodeIsConqueredHarvestedAndGivenUp) {
  const Session ada = Join("Ada");
  const std::string place =
      R"("MapId": "proto_map_arena", "NodeId": "1", "CampaignId": "proto_campaign_arena")";
  const auto conquer = [&] {
    const Json::Value found = Do(
        ada, "BattleController/FindTarget",
        R"("mapId": "proto_map_arena", "nodeId": "1", "campaignId": "proto_campaign_arena", "force": true)");
    const std::string id = R"("battleInstanceID": ")" + found["result"]["ID"].Text() + '"';
    Do(ada, "BattleController/StartPvPBattle", id + R"(, "superteamIndex": 0)");
    return Do(ada, "BattleController/FinishBattle", id + R"(, "battleResults": {"conquered": true})")["user"];
  };
  EXPECT_EQ(conquer()["ConquestStates"].Size(), 1);
  EXPECT_EQ(Do(ada, "BattleController/HarvestPvPNode", place)["error"].Text(),
            "There is nothing to harvest yet");
  server.RestartAt(monday + 3700);
  EXPECT_EQ(Do(ada, "BattleController/HarvestPvPNode", place)["result"].Size(), 1);

  EXPECT_EQ(conquer()["ConquestStates"].Size(), 1);
  Do(ada, "BattleController/RetreatPvPNode", place);
  EXPECT_EQ(Do(ada, "BattleController/HarvestPvPNode", place)["error"].Text(), "This place is not yours");
  server.RestartAt(monday + 4400);
  EXPECT_EQ(conquer()["ConquestStates"].Size(), 1) << "it can be taken again after a while";
}

struct OwnPrice {
  const char *changes, *price;
};
struct PricedWorld {
  ChangedWorld world;
};

struct OwnPricesTest : testing::WithParamInterface<OwnPrice>, PricedWorld, ServerTest {
  OwnPricesTest()
      : PricedWorld{ChangedWorld(GetParam().changes)}, ServerTest("ready", world.Path(), monday) {}
};

INSTANTIATE_TEST_SUITE_P(
    , OwnPricesTest,
    testing::Values(OwnPrice{R"({"server/RuntimeVars": {"USE_NEW_PVP_COST": true},
                                 "data/Costs": {"pvp_start_battle_3:findTargetsCost": {"HeroPoints": 50}}})",
                             R"({"Stamina": 3, "HeroPoints": 50})"},
                    OwnPrice{R"({"server/GlobalConfig": {"PvPMatchListRefreshCost": "pvp_find_targets"}})",
                             R"({"Stamina": 1})"}));

TEST_P(OwnPricesTest, TheServerTakesWhatTheGameShows) {
  const Session ada = LogIn("Ada");
  const std::string event = TournamentTest::event;
  Do(ada, "UserController/UserInit", R"("profileName": "Ada")");
  Do(ada, "PvPMatchController/GetNewMatchList", event);
  const Json::Value others =
      Do(ada, "PvPMatchController/GetNewMatchList", event + R"(, "Cost": )" + GetParam().price);
  EXPECT_EQ(others["error"].Text(), "");
}

}  // namespace
