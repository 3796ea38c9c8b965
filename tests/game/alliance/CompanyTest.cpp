#include "engine/base/Clock.h"
#include "game/alliance/AllianceMissionController.h"
#include "game/campaign/MapManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "tests/game/alliance/Fixtures.h"

namespace {

class AllianceCompanyTest : public AlliancesTest {
 protected:
  AllianceCompanyTest() : AlliancesTest(R"({"Name": "Ada", "Won": 8})") {}
  // The calendar decides which mission is on. In this one, every victory counts.
  void SetUp() override {
    constexpr int64_t length = 84 * 3600, missions = 6, wanted = 1, now = aThursday / length;
    server.RestartAt((now + missions + wanted - now % missions) * length + 3600);
    AlliancesTest::SetUp();
    bo = Other("Bo[000000]");
  }
  void TearDown() override {
    Clock::SetUtcMilliseconds(std::nullopt);
    AlliancesTest::TearDown();
  }
  Json::Value Answer(const char* controller, const char* action, const Json::Value& body) {
    std::optional<Json::Value> answer;
    const auto keep = [&](const Json::Value& reply) { answer = reply; };
    App().GetProfile().SendProfileTransaction(controller, action, body, keep, keep);
    EXPECT_TRUE(Until([&] { return answer.has_value(); }));
    return *answer;
  }
  // Bo leads an alliance, and makes Ada an officer.
  void JoinBo() {
    const std::string form =
        R"("name": "Kettle", "description": "", "isPrivate": true, "emblem": {"icons": ["emblem_key"]})";
    if (alliance.empty())
      alliance =
          Do(bo, "AllianceInfoController/CreateAlliance", form)["result"]["userData"]["AllianceId"].Text();
    Answer("AllianceJoinController", "MakeRequest", Json::Value::Object({{"allianceId", alliance}}));
    ByBo("AllianceJoinController/AcceptRequest");
    ByBo("AllianceMemberController/PromoteMember");
  }
  void ByBo(const std::string& action) {
    const std::string ada = R"(, "userId": ")" + Me() + R"(", "memberId": ")" + Me() + "\"";
    Do(bo, action, R"("allianceId": ")" + alliance + "\"" + ada);
  }
  // Minimizes the game until this time, but not long enough for it to restart.
  void SleepUntil(int64_t time) {
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + (time - ServerTime::Now) * 1000);
    server.RestartAt(time);
    PutAway(90);
    EXPECT_TRUE(Settle());
  }
  // Finds the row with this name, since other players may have asked to join before.
  void Accept(const std::string& name) {
    ASSERT_TRUE(Says(name));
    Ref<Object> row = LabelThatSays(name)->Owner().Parent();
    while (!row->FindChild("Accept")) row = row->Parent();
    Screen::TapOn(*row->FindChild("Accept"));
    Settle();
  }
  void WinABattle() {
    const std::string battle = "battle_1_1";
    const auto price =
        App().GetProfile().GetCost(App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(battle)->Cost);
    const Json::Value start = Answer(
        "BattleController", "StartPvEBattle",
        Json::Value::Object(
            {{"scriptedBattleID", battle}, {"superteamIndex", 0}, {"Cost", Profile::CostOf(price.value())}}));
    const Json::Value result = Json::Value::Object({{"conquered", true}});
    Answer("BattleController", "FinishBattle",
           Json::Value::Object({{"battleInstanceID", start["battleID"]}, {"battleResults", result}}));
  }

  Session bo;
  std::string alliance;
};

TEST_F(AllianceCompanyTest, TwoPlayersFoundTalkAndWork) {
  const Session cid = Other("Cid");
  const std::string form =
      R"("name": "Kettle", "description": "", "isPrivate": true, "emblem": {"icons": ["emblem_key"]})";
  const std::string id =
      Do(bo, "AllianceInfoController/CreateAlliance", form)["result"]["userData"]["AllianceId"].Text();
  const std::string in = R"("allianceId": ")" + id + "\"";

  Tap("Alliance");
  EXPECT_FALSE(Reads("Kettle")) << "private ones are not suggested";
  Type("Search", "kett");
  Tap("Find");
  Tap("Entries/Join");
  Do(bo, "AllianceJoinController/AcceptRequest", in + R"(, "userId": ")" + Me() + "\"");
  Do(bo, "AllianceMemberController/PromoteMember", in + R"(, "memberId": ")" + Me() + "\"");
  Back();
  EXPECT_TRUE(Says("Welcome!"));
  EXPECT_TRUE(Reads("You belong to"));
  Tap("Ok");
  GoHome();

  Do(cid, "AllianceJoinController/MakeRequest", in);
  Tap("Alliance");
  Tap("Tabs/Requests");
  Accept("Cid");
  Tap("Tabs/Members");
  EXPECT_TRUE(Reads("Bo") && Reads("Cid") && Reads("3/20"));
  Tap("OpenChat");
  Type("View/Input", "Who is up?");
  Tap("Send");
  const std::string channel = R"("channelId": ")" + id + R"(", "message": "Me", "lastSeenIndex": 0)";
  EXPECT_EQ(Do(bo, "ChatController/Send", channel)["result"]["messages"][0]["msg"].Text(), "Who is up?");
  Pass(6);
  EXPECT_TRUE(Settle() && Reads("Bo: Me"));
  GoHome();
  Pass(1);
  KeepPicture("hub-ticker");
  Drag(Reach("Ticker/Lines/Ground"), -150);
  EXPECT_TRUE(Settle() && IsInHub()) << "a swipe opens nothing";
  Tap("Ticker/Lines/Ground");
  EXPECT_TRUE(Reads("Who is up?"));
  GoHome();

  for (int32_t battles = 0; battles < 9; ++battles) WinABattle();
  Tap("Alliance");
  Tap("Missions");
  EXPECT_TRUE(Reads("The late ferry"));
  Pass(0.5f);
  Look("alliance-mission");
  for (const int64_t paid : {20, 50}) {
    Tap("Collect");
    EXPECT_TRUE(Reads("Well done"));
    Back();
    EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Alliance), paid);
  }
  EXPECT_FALSE(App().GetAllianceMissionController().HasUnclaimedGoal());
  Tap("Mission/Go");
  EXPECT_TRUE(Reads("Tournaments"));
  Back();
  Tap("Tabs/Ranking");
  EXPECT_TRUE(Reads("Your alliance: place"));
  Pass(0.5f);
  Look("alliance-ranking");
  GoHome();
}

// The server also refuses the first request for the next mission.
TEST_F(AllianceCompanyTest, AMissionEndsWhileTheGameIsPutAway) {
  JoinBo();
  for (int32_t battles = 0; battles < 3; ++battles) WinABattle();
  Tap("Alliance");
  Tap("Missions");
  ASSERT_TRUE(Reads("60/60") && Reads("Collect"));
  server.Refuse("GetMissionInfo");
  SleepUntil(App().GetAllianceMissionController().GetCurrentAllianceMissionInfo()->EndTime + 1);
  EXPECT_TRUE(Reads("The late ferry"));
  server.Refuse("");
  ComeTo(ServerTime::Now + 10);
  EXPECT_TRUE(Until([] { return !Reads("The late ferry"); }));
  EXPECT_TRUE(Says("Wolves at the locks") && Says("0/60"));
  EXPECT_FALSE(Reads("Collect"));
  Tap("Mission/Go");
  ASSERT_TRUE(Until(IsInRoom) && Settle());
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_heroic");
  GoHome();
  Tap("Inbox");
  EXPECT_TRUE(Says("Well earned"));
}

TEST_F(AllianceCompanyTest, WhoIsSentAwayIsLedOut) {
  const auto open = [&] {
    JoinBo();
    GoHome();
    Tap("Alliance");
    EXPECT_EQ(LabelThatSays("Led by Bo")->Text(), "Led by Bo") << "without what would color the rest";
  };
  open();
  ByBo("AllianceMemberController/RemoveMember");
  Tap("Tabs/Members");
  EXPECT_TRUE(Says("You are no longer in this alliance."));
  Back();
  EXPECT_TRUE(Until(IsInHub));

  open();
  Tap("Missions");
  ByBo("AllianceMemberController/RemoveMember");
  Tap("Tabs/Ranking");
  EXPECT_TRUE(Says("You are no longer in this alliance."));
  Back();
  EXPECT_TRUE(Until(IsInHub));

  open();
  Tap("Tabs/Members");
  Tap("OpenChat");
  ByBo("AllianceMemberController/RemoveMember");
  Type("View/Input", "Soup?");
  Tap("Send");
  EXPECT_TRUE(Says("You are no longer in this alliance."));
  EXPECT_FALSE(Reads("Not in Alliance"));
  Back();
  EXPECT_TRUE(Until(IsInHub));

  open();
  ByBo("AllianceMemberController/RemoveMember");
  Tap("Missions");
  EXPECT_TRUE(Says("Missions are for alliances"));
  Back();
  EXPECT_TRUE(Says("Still have a place for you") && Settle());
  Back();
  EXPECT_TRUE(Until(IsInHub));
}

TEST_F(AllianceCompanyTest, NothingWaitsForWhoHasBeenSentAway) {
  const auto isWaiting = [&] {
    Tap("Inbox");
    GoHome();
    EXPECT_TRUE(Settle());
    return !Screen::Named("Alliance/Badge/Count").empty();
  };
  JoinBo();
  for (int32_t battles = 0; battles < 3; ++battles) WinABattle();
  EXPECT_TRUE(isWaiting());
  ByBo("AllianceMemberController/RemoveMember");
  EXPECT_FALSE(isWaiting());

  JoinBo();
  EXPECT_TRUE(isWaiting());
  const std::string said = R"("channelId": ")" + alliance + R"(", "message": "Soup", "lastSeenIndex": 0)";
  Do(bo, "ChatController/Send", said);
  Pass(65);
  EXPECT_TRUE(Settle() && Reads("Bo: Soup"));
  const auto written = [] { return Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(); };
  Tap("Chat");
  Type("View/Input", "Not again");
  GoHome();
  Tap("Chat");
  EXPECT_EQ(written(), "Not again");
  GoHome();
  ByBo("AllianceMemberController/RemoveMember");
  Pass(65);
  EXPECT_TRUE(Settle() && !Reads("Bo: Soup")) << "not even for who stays in the hub";
  EXPECT_TRUE(Says("You are no longer in this alliance."));
  EXPECT_FALSE(Reads("That did not work")) << "nothing was tried";
  EXPECT_TRUE(Screen::Named("Alliance/Badge/Count").empty());
  Back();
  Tap("Chat");
  EXPECT_EQ(written(), "") << "everybody would read it";
  GoHome();
}

TEST_F(AllianceCompanyTest, WhoHasJustBeenTakenInHearsTheOthersAtHome) {
  JoinBo();
  Tap("Inbox");
  GoHome();
  const std::string said = R"("channelId": ")" + alliance + R"(", "message": "Soup", "lastSeenIndex": 0)";
  Do(bo, "ChatController/Send", said);
  Pass(65);
  EXPECT_TRUE(Settle() && Reads("Bo: Soup"));
}

TEST_F(AllianceCompanyTest, ADoubleClickSendsOneAway) {
  JoinBo();
  for (const char* name : {"Cid", "Dot"})
    Do(Other(name), "AllianceJoinController/MakeRequest", R"("allianceId": ")" + alliance + "\"");
  Tap("Alliance");
  Tap("Tabs/Requests");
  const size_t guests = Screen::Named("Ignore").size();
  const Vec2 first = Reach("Ignore");
  Input::Tap(first);
  EXPECT_TRUE(Until([&] { return Screen::Named("Ignore").size() == guests - 1; }));
  Input::Tap(first);
  Settle();
  EXPECT_EQ(Screen::Named("Ignore").size(), guests - 1) << "the next one has moved up";
  Tap("Ignore");
  EXPECT_EQ(Screen::Named("Ignore").size(), guests - 2);
}

TEST_F(AllianceCompanyTest, ATapOnTheOpenListFindsARequestAndOneThatIsTakenBackLeavesIt) {
  JoinBo();
  const Session cid = Other("Cid");
  const std::string in = R"("allianceId": ")" + alliance + "\"";
  Tap("Alliance");
  Tap("Tabs/Requests");
  EXPECT_FALSE(Reads("Cid"));
  Do(cid, "AllianceJoinController/MakeRequest", in);
  Tap("Tabs/Requests");
  Do(cid, "AllianceJoinController/CancelRequest", in);
  Accept("Cid");
  EXPECT_TRUE(Says("This request has been answered or taken back."));
  Back();
  EXPECT_FALSE(Reads("Cid"));
}

TEST_F(AllianceCompanyTest, TheOthersGoOnMeanwhile) {
  JoinBo();
  GoHome();
  Tap("Alliance");
  Tap("Tabs/Members");
  ByBo("AllianceMemberController/TransferLeadership");
  Tap("Tabs/Alliance");
  EXPECT_TRUE(Reads("Led by Ada"));
  Tap("Tabs/Members");
  ByBo("AllianceMemberController/LeaveAlliance");
  Tap("Remove");
  Tap("Ok");
  EXPECT_TRUE(Says("This player is no longer a member."));
  Back();
  EXPECT_TRUE(Reads("1/20") && !Reads("Bo"));
}

TEST_F(AllianceCompanyTest, WhoIsTakenInMeanwhileIsLedThere) {
  JoinBo();
  Answer("AllianceMemberController", "LeaveAlliance", Json::Value::Object({{"allianceId", alliance}}));
  Tap("Alliance");
  const std::vector<std::string> texts = Screen::Texts();
  Tap("Entries/Leader");
  Back();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(Screen::Texts(), texts) << "the next tap would ask another alliance";
  Type("Search", "kettle");
  Tap("Find");
  Tap("Entries/Join");
  EXPECT_EQ(Screen::Named("Entries/Name").size(), 4u) << "each stands there once";
  ByBo("AllianceJoinController/AcceptRequest");
  Tap("Entries/Cancel");
  EXPECT_TRUE(Says("You are already in an alliance."));
  Back();
  EXPECT_TRUE(Says("Welcome!"));
}

TEST_F(AllianceCompanyTest, AShareOfTheMissionPaysOnce) {
  JoinBo();
  for (int32_t battles = 0; battles < 3; ++battles) WinABattle();
  Cross({.open =
             [&] {
               Tap("Alliance");
               Tap("Missions");
             },
         .button = "Mission/Collect",
         .action = "CollectMissionGoalReward",
         .done = [&] { EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Alliance), 20); }});
}

}  // namespace
