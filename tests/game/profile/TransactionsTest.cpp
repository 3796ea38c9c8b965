// How the profile handles replies. The test decides what the server replies.
#include "game/profile/LeaderboardInstance.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/profile/Fixtures.h"

namespace {

class TransactionsTest : public ProfileTest, public IEventListener {
 protected:
  TransactionsTest() {
    UseServicesAt(net, server.Port());
    network.Login([](NimbralHTTPCode, const std::string&, const Json::Value&) {});
    Reply(R"({"code": 200, "account_id": "me", "token": "t"})");
    app.GetEventManager().AddListener(this, Profile::TransactionSuccessfulEventName);
  }
  bool HandleEvent(const IEvent&) override {
    said += "successful ";
    return false;
  }

  void Send() {
    const auto note = [this](const char* how) {
      return [this, how](const Json::Value&) {
        said += how + std::to_string(profile.GetCurrency("Matter")) + " ";
      };
    };
    profile.SendProfileTransaction("C", "A", Json::Value::Object({{"assetVersion", 1}}), note("yes"),
                                   note("no"));
  }
  // Answers the next request, and returns its body.
  Json::Value Reply(std::string_view body, std::string_view status = "200 OK") {
    std::optional<std::string> request;
    EXPECT_TRUE(Until([&] { return (request = server.TakeRequest()).has_value(); }));
    const int32_t waiting = UnderWay();
    server.Reply(body, status);
    EXPECT_TRUE(Until([&] { return UnderWay() < waiting; }));
    Frame(0);
    Frame(0);
    return Json::Parser::Parse(request.value().substr(request->find("\r\n\r\n")));
  }

  BadServer server;
};

TEST_F(TransactionsTest, AReplyIsAppliedBeforeAnybodyHearsOfIt) {
  const std::string user = R"("user": {"ProfileData": {"Currencies": {"Matter": )";
  const struct {
    std::string reply, said;
    int32_t limit;
  } replies[] = {
      {R"({"code": 200, )" + user + "5000000000}}}}", "gates yes5000000000 successful ", 100},
      {R"({"code": 500, )" + user + "1}}}}", "no5000000000 ", 100},
      {"<html>", "no5000000000 ", 100},
      {R"({"code": 200, "result": {"globalConfigs": {"freePvELimit": 1, "ids": {"storyHero": "wick"}}}})",
       "gates yes5000000000 successful ", 1},
      {R"({"code": 200, "result": {"globalConfigs": "{\"freePvELimit\": 2}"}})",
       "gates yes5000000000 successful ", 2},
      {R"({"code": 200, "result": {"globalConfigs": "{\"free"}})", "gates yes5000000000 successful ", 2}};
  config.freePvELimit = 100;
  for (const auto& one : replies) {
    Send();
    EXPECT_EQ(Reply(one.reply)["assetVersion"].AsInt(), 22);
    EXPECT_EQ(std::exchange(said, ""), one.said) << one.reply;
    EXPECT_EQ(config.freePvELimit, one.limit) << one.reply;
  }
  EXPECT_EQ(config.ids.storyHero, "wick");

  Send();
  profile.Teardown();
  Reply(R"({"code": 200, )" + user + "7}}}}");
  EXPECT_EQ(std::exchange(said, ""), "yes0 ") << "too late for the profile, but the caller hears of it";
  problems.clear();
  Send();
  profile.Setup();
  profile.Ready = false;
  Send();
  EXPECT_EQ(problems,
            (std::vector<std::string>{"Trying to send profile transaction without app setup",
                                      "Trying to send profile transaction before profile is ready"}));
  EXPECT_EQ(UnderWay(), 0);
}

TEST_F(TransactionsTest, WhoWantsARefusalAsTextHearsOfAFaultToo) {
  profile.GetSurvivalModeInfo([this](const Json::Value&) { said += "yes"; },
                              [this](const std::string& error) { said += error; });
  Reply(R"({"code": 500, "error": "broken"})");
  EXPECT_EQ(said, "broken");
}

TEST_F(TransactionsTest, AnErrorThatIsNoJsonReachesTheCallerAsItsText) {
  EXPECT_EQ(Profile::ReadError("Bad gateway {").View(), "Bad gateway {");
  EXPECT_EQ(Profile::ReadError(R"({"error": "x"})")["error"].View(), "x");
  EXPECT_TRUE(Profile::ReadError("").IsNull());
}

TEST_F(TransactionsTest, FlagsAreMarkedOnceAndStayMarked) {
  ::ProfileData& data = profile.ProfileData();
  int completed = 0, failed = 0;
  const auto mark = [&](const ::ProfileData::Flags& flags) {
    data.TryMarkAsSeen(
        flags, [&] { ++completed; }, [&](const Json::Value&) { ++failed; });
  };
  Send();
  data.TryMarkAsTempSeen("temporary");
  mark({"temporary", "door"});
  Reply(R"({"code": 200, "user": {"ProfileData": {"SeenFlags": []}}})");
  EXPECT_EQ(completed, 0);
  EXPECT_EQ(Reply(R"({"code": 200})")["seen"].View(), "door");
  EXPECT_TRUE(data.HasSeenAll({"temporary", "door"})) << "though the reply in between did not know it";
  EXPECT_EQ(completed, 1);

  mark({"refused", "window"});
  Reply(R"({"code": 409, "error": "No"})");
  Reply(R"({"code": 200})");
  EXPECT_EQ(std::pair(completed, failed), std::pair(1, 1));
}

TEST_F(TransactionsTest, WhatHasFailedCanBeTriedAgain) {
  ServerTime::Now = 1'700'000'000;
  LeaderboardInstance board(LeaderboardType::InterLeague, profile, app.GetEventManager());
  board.GetLeaderboardData();
  EXPECT_EQ(Reply(R"({"code": 500})")["type"].View(), "InterLeague");
  EXPECT_EQ(std::exchange(said, ""), "tf_cant_get_leaderboards ");
  retry();
  Reply(R"({"code": 200, "result": [{"score": 1}, {"score": 5000000000}]})");
  EXPECT_EQ(board.LeaderboardData().at(1).Rank, 2);
  EXPECT_EQ(board.LeaderboardData().at(1).Score, 5'000'000'000);

  profile.ResetProfileOnServer();
  Reply(R"({"code": 409, "error": "Not now"})");
  EXPECT_NE(said.find("tf_cant_reset_profile"), said.npos);
  EXPECT_EQ(app.said, "");
  retry();
  Reply(R"({"code": 200})");
  EXPECT_EQ(app.said, "restart ");
}

TEST_F(TransactionsTest, ARestartLeavesNoClaimHanging) {
  const Json::Value entries = Json::Parser::Parse(R"([{"id": "a", "state": "Refundable"}])");
  escrow.StoreRefundables(entries);
  escrow.ClaimRefund("a", {}, false);
  escrow.Teardown();
  escrow.Setup(profile, app.GetEventManager());
  escrow.StoreRefundables(entries);
  EXPECT_EQ(escrow.FindNextRefundableEntryId(false), "a");
}

}  // namespace
