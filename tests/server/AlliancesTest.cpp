#include "tests/server/ServerFixture.h"

namespace {

class ServerAlliancesTest : public ServerTest {
 protected:
  // The calendar decides which mission is on. In this one, every victory counts.
  static constexpr int64_t length = 84 * 3600, now = (6000 + 1) * length + 3600;

  ServerAlliancesTest() : ServerTest("rich", "", now) {}

  Json::Value Ask(const Session& who, const std::string& action, const std::string& members = "") {
    const Json::Value reply = Do(who, action, members);
    return reply["result"].IsNull() ? reply : reply["result"];
  }
  static bool Refused(const Json::Value& result) {
    return !result["error"].IsNull() || (result.Has("success") && !result["success"].AsBoolean());
  }
  std::string Found(const Session& who, const std::string& name) {
    const std::string form =
        R"("name": ")" + name +
        R"(", "description": "", "isPrivate": false, "emblem": {"icons": ["emblem_key"]})";
    return Ask(who, "AllianceInfoController/CreateAlliance", form)["userData"]["AllianceId"].Text();
  }
  void TakeIn(const Session& officer, const Session& who, const std::string& alliance) {
    Ask(who, "AllianceJoinController/MakeRequest", In(alliance));
    EXPECT_FALSE(Refused(Ask(officer, "AllianceJoinController/AcceptRequest", In(alliance) + User(who))));
  }
  void Win(const Session& who, int32_t times, const std::string& id = "battle_1_1", int32_t energy = 6) {
    const std::string battle = R"("scriptedBattleID": ")" + id +
                               R"(", "superteamIndex": 0, "Cost": {"Energy": )" + std::to_string(energy) +
                               "}";
    for (; times > 0; --times)
      Finish(who, Ask(who, "BattleController/StartPvEBattle", battle)["battleID"].Text());
  }
  void Finish(const Session& who, const std::string& battle) {
    const Json::Value verdict =
        Ask(who, "BattleController/FinishBattle",
            R"("battleInstanceID": ")" + battle + R"(", "battleResults": {"conquered": true})");
    EXPECT_TRUE(verdict["Conquered"].AsBoolean()) << verdict["error"].Text();
  }
  // How many seals the letters bring for the player's own goals.
  int64_t Sent(const Session& who) {
    int64_t seals = 0;
    for (const auto& [id, letter] : Ask(who, "SkyholmController/OnReturnToSkyholm")["messages"].Members()) {
      if (id.starts_with("alliance-mine")) seals += letter["rewards"][0]["Amount"].AsLong();
    }
    return seals;
  }
  static std::string In(const std::string& alliance) { return R"("allianceId": ")" + alliance + "\""; }
  static std::string User(const Session& who) { return R"(, "userId": ")" + who.account + "\""; }
  static std::string Member(const Session& who) { return R"(, "memberId": ")" + who.account + "\""; }
  static std::string Channel(const std::string& id) {
    return R"("channelId": ")" + id + R"(", "lastSeenIndex": 0, "numToReturn": 9, "message": "x")";
  }
};

TEST_F(ServerAlliancesTest, EveryRightIsCheckedFromTheWrongSide) {
  const Session leader = LogIn("leader"), officer = LogIn("officer"), member = LogIn("member"),
                stranger = LogIn("stranger"), asking = LogIn("asking");
  const std::string id = Found(leader, "Kettle");
  ASSERT_FALSE(id.empty());
  TakeIn(leader, officer, id);
  TakeIn(leader, member, id);
  EXPECT_FALSE(Refused(Ask(leader, "AllianceMemberController/PromoteMember", In(id) + Member(officer))));
  Ask(asking, "AllianceJoinController/MakeRequest", In(id));

  const std::string settings = R"("id": ")" + id + R"(", "allianceInfo": {"notice": "x"})";
  const struct {
    std::string action, members;
    std::vector<Session> refused;
  } cases[] = {
      {"ChatController/Poll", Channel(id), {stranger, asking}},
      {"ChatController/PollWithRanks", Channel(id), {stranger}},
      {"ChatController/Subscribe", Channel(id), {stranger}},
      {"ChatController/Send", Channel(id), {stranger}},
      {"ChatController/RequestRealtime", Channel(id), {stranger}},
      {"AllianceMemberController/GetMemberList", In(id), {stranger}},
      {"AllianceInfoController/GetAllianceInfoByID", In(id), {stranger}},
      {"AllianceJoinController/GetRequestList", In(id), {stranger, member}},
      {"AllianceJoinController/AcceptRequest", In(id) + User(asking), {stranger, member, asking}},
      {"AllianceJoinController/RejectRequest", In(id) + User(asking), {stranger, member}},
      {"AllianceMemberController/PromoteMember", In(id) + Member(member), {stranger, member, officer}},
      {"AllianceMemberController/DemoteMember", In(id) + Member(officer), {stranger, member, officer}},
      {"AllianceMemberController/TransferLeadership", In(id) + Member(member), {stranger, member, officer}},
      {"AllianceMemberController/RemoveMember", In(id) + Member(leader), {stranger, member, officer, leader}},
      {"AllianceMemberController/RemoveMember", In(id) + Member(officer), {member, officer}},
      {"AllianceMemberController/LeaveAlliance", In(id), {stranger, leader}},
      {"AllianceInfoController/UpdateAllianceInfo", settings, {stranger, member, officer}},
      {"AllianceInfoController/DeleteAlliance",
       R"("id": ")" + id + "\"",
       {stranger, member, officer, leader}},
      {"AllianceJoinController/MakeRequest", In(id), {member, asking}},
  };
  for (const auto& test : cases) {
    for (const Session& who : test.refused)
      EXPECT_TRUE(Refused(Ask(who, test.action, test.members))) << test.action << " " << test.members;
  }
  EXPECT_EQ(Ask(leader, "AllianceMemberController/GetMemberList", In(id))["result"].Size(), 3);
  EXPECT_EQ(Ask(member, "ChatController/Send", Channel(id))["messages"].Size(), 1);

  EXPECT_FALSE(Refused(Ask(leader, "AllianceMemberController/TransferLeadership", In(id) + Member(member))));
  EXPECT_FALSE(Refused(Ask(leader, "AllianceMemberController/LeaveAlliance", In(id))));
  EXPECT_TRUE(Refused(Ask(leader, "ChatController/Poll", Channel(id)))) << "who has left hears nothing more";
  EXPECT_FALSE(Refused(Ask(member, "AllianceMemberController/RemoveMember", In(id) + Member(officer))));
  EXPECT_FALSE(Refused(Ask(member, "AllianceInfoController/DeleteAlliance", R"("id": ")" + id + "\"")));
  EXPECT_TRUE(
      Ask(asking, "SkyholmController/OnReturnToSkyholm")["badging"]["JustRejectedByAlliance"].AsBoolean());
  EXPECT_EQ(Ask(stranger, "AllianceInfoController/GetAllianceInfoByID", In(id))["name"].Text(), "");
  Ask(asking, "AllianceJoinController/MakeRequest", In(Found(leader, "Spoon")));
  EXPECT_FALSE(
      Ask(asking, "SkyholmController/OnReturnToSkyholm")["badging"]["JustRejectedByAlliance"].AsBoolean());
}

TEST_F(ServerAlliancesTest, ANameIsTheSameInCapitals) {
  const Session me = LogIn("leader"), other = LogIn("member");
  ASSERT_NE(Found(me, "Ночь über Σκιά"), "");
  EXPECT_EQ(Found(other, "НОЧЬ ÜBER ΣΚΙΆ"), "");
  for (const char* part : {"ночь", "НОЧЬ", "ÜBER", "u\u0308ber", "σκιά"}) {
    const Json::Value found =
        Ask(other, "AllianceJoinController/Search", R"("searchString": ")" + std::string(part) + "\"");
    EXPECT_EQ(found["result"].Size(), 1) << part;
  }
}

TEST_F(ServerAlliancesTest, WhatNobodyHasCollectedComesByLetter) {
  const Session leader = LogIn("leader"), sentAway = LogIn("member");
  const std::string id = Found(leader, "Kettle");
  TakeIn(leader, sentAway, id);
  Win(leader, 8);
  Win(sentAway, 3);
  EXPECT_EQ(Sent(leader) + Sent(sentAway), 0) << "as long as they can collect it";
  Ask(leader, "AllianceMissionController/CollectMissionGoalReward", R"("GoalIndexToCollect": 0)");
  Ask(leader, "AllianceMemberController/RemoveMember", In(id) + Member(sentAway));
  EXPECT_EQ(Sent(sentAway), 20);
  TakeIn(leader, sentAway, id);
  server.RestartAt(now + 2 * length);
  EXPECT_EQ(Sent(leader), 30);
  EXPECT_EQ(Sent(sentAway), 20);
  EXPECT_TRUE(Ask(sentAway, "SkyholmController/OnReturnToSkyholm")["messages"].Has("alliance-place-6001"));
}

TEST_F(ServerAlliancesTest, WhatACompanionHasEarnedStaysWhenTheCompanionIsSentAway) {
  const Session leader = LogIn("leader");
  const std::string id = Found(leader, "Kettle");
  const auto points = [&] {
    return Ask(leader, "AllianceLeaderboardController/GetLeaderboardInfo")["allianceScore"].AsInt();
  };
  server.RestartAt(now + 24 * 3600);
  Ask(leader, "SkyholmController/OnReturnToSkyholm");
  const Json::Value asking = Ask(leader, "AllianceJoinController/GetRequestList", In(id))["result"];
  const std::string companion = asking[0]["UserId"].Text();
  Ask(leader, "AllianceJoinController/AcceptRequest", In(id) + R"(, "userId": ")" + companion + "\"");
  server.RestartAt(now + length + 24 * 3600);
  const int32_t before = points();
  EXPECT_GT(before, 0);
  const Json::Value members = Ask(leader, "AllianceMemberController/GetMemberList", In(id))["result"];
  EXPECT_NEAR(members[1]["UserData"]["LifetimeContribution"].AsInt(), before, 1) << "missions round down";
  Ask(leader, "AllianceMemberController/RemoveMember", In(id) + R"(, "memberId": ")" + companion + "\"");
  EXPECT_EQ(Ask(leader, "AllianceMemberController/GetMemberList", In(id))["result"].Size(), 1);
  EXPECT_EQ(points(), before);
}

TEST_F(ServerAlliancesTest, WhereAnyVictoryCountsThatOfALongAfternoonDoesToo) {
  const Session me = LogIn("leader");
  Found(me, "Kettle");
  const Json::Value heroes = Do(me, "UserController/UserInit")["user"]["CharacterData"]["OwnedCharacters"];
  std::string pell;
  for (const Json::Value hero : heroes.Elements()) {
    if (hero["ProtoID"].View() == "pell") pell = hero["ID"].Text();
  }
  Ask(me, "SurvivalModeController/UpdateTeam", R"("team": [")" + pell + "\"]");
  Finish(me,
         Ask(me, "SurvivalModeController/StartBattle", R"("nodeIndex": 0)")["battleInstance"]["ID"].Text());
  const Json::Value mission = Ask(me, "AllianceMissionController/GetMissionInfo")["currentMission"];
  EXPECT_EQ(mission["IndividualGoals"][0]["progress"].AsInt(), 20) << "10, and 10 for whom it wants most";
}

TEST_F(ServerAlliancesTest, AMissionOfTheStoryWantsItsHeroesOnHeroicMaps) {
  server.RestartAt(now + length);
  const Session me = LogIn("leader");
  Found(me, "Kettle");
  const auto points = [&] {
    const Json::Value mission = Ask(me, "AllianceMissionController/GetMissionInfo")["currentMission"];
    EXPECT_EQ(mission["BattleConditionType"].Text(), "PvE");
    return mission["CollectiveGoals"][0]["progress"].AsInt();
  };
  for (int32_t battle = 1; battle <= 8; ++battle) Win(me, 1, "battle_1_" + std::to_string(battle));
  EXPECT_EQ(points(), 80);
  Win(me, 1, "battle_1_1_heroic", 10);
  EXPECT_EQ(points(), 100) << "10, and 10 for Selwyn";
}

TEST_F(ServerAlliancesTest, AnEmblemNeedsAnIcon) {
  for (const char* emblem : {R"({"icons": []})", "{}", R"({"icons": [{}]})", R"({"icons": ["no such"]})"}) {
    const Json::Value reply = Do(LogIn("leader"), "AllianceInfoController/CreateAlliance",
                                 R"("name": "Kettle", "description": "", "emblem": )" + std::string(emblem));
    EXPECT_EQ(reply["code"].AsInt(), 409) << emblem;
  }
}

}  // namespace
