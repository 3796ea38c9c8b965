#include "tests/server/ServerFixture.h"

namespace {

class ServerAlliancesTest : public ServerTest {
 protected:
  ServerAlliancesTest() : ServerTest("rich", ServerProcess::Content::Whole) {}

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
}

}  // namespace
