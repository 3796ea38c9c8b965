#include "engine/content/FileSet.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerFixture.h"

namespace {

TEST_F(ServerTest, KeepsAPlayerWhenItIsKilled) {
  const Session me = LogIn("device");
  Do(me, "UserController/RenameUser", R"("name": "Back\\slash\n\"\u0007")");
  const Json::Value started = Do(me, "BattleController/StartPvEBattle", firstBattle, "once");
  EXPECT_EQ(Energy(started), 54);
  Do(me, "UserController/MarkAsSeen", R"("seen": "meanwhile")");

  server.Kill();
  EXPECT_TRUE(Post("/", "").IsNull());
  server.Restart();
  const Json::Value repeated = Do(me, "BattleController/StartPvEBattle", firstBattle, "once");
  EXPECT_EQ(Write(repeated["result"]), Write(started["result"])) << "what was done is told again";
  EXPECT_NE(Write(repeated["user"]).find("meanwhile"), std::string::npos) << "the player does not go back";
  const Json::Value user = Do(me, "UserController/UserInit")["user"];
  EXPECT_EQ(user["ProfileData"]["Name"].View(), "Back\\slash \"\a");
  EXPECT_EQ(user["ProfileData"]["Currencies"]["Energy"].AsInt(), 54) << "paid once";
  EXPECT_EQ(user["BattleInstances"][0]["ID"].Text(), started["result"]["battleID"].Text());
  EXPECT_EQ(LogIn("device").account, me.account);
}

TEST_F(ServerTest, NobodyActsForAnother) {
  const Session me = LogIn("mine"), other = LogIn("other");
  EXPECT_NE(me.account, other.account);
  const std::pair<Session, int> sessions[] = {
      {me, 200}, {{me.account, other.token}, 401}, {{me.account, ""}, 401}};
  for (const auto& [session, code] : sessions)
    EXPECT_EQ(Do(session, "UserController/UserInit")["code"].AsInt(), code);

  const Session again = LogIn("mine");
  EXPECT_EQ(Do(me, "UserController/UserInit")["code"].AsInt(), 401) << "the last login has the account";
  const Json::Value mine = Do(again, "UserController/UserInit")["user"]["ProfileData"];
  EXPECT_TRUE(mine["Name"].View().starts_with("Player ")) << "who has chosen no name has one, too";
}

TEST_F(ServerTest, AnswersWhatItCannotDo) {
  const Session me = LogIn("device");
  const struct {
    const char *action, *members, *error;
  } refusals[] = {
      {"Nobody/Acts", "", "There is no controller \"Nobody\""},
      {"UserController/Fly", "", "UserController has no action \"Fly\""},
      {"UserController/RenameUser", "\"name\": 7", "\"name\" must be a text of at most 64 bytes"},
      {"UserController/RenameUser", "\"name\": \" \u200B\u3164\u2800[[FF0000]b]\"",
       "A name needs a letter at least"},
      {"ChatController/Send", R"("channelId": "Room", "message": "\u200B ")", "There is nothing to say"},
      {"BattleController/StartPvEBattle", "\"scriptedBattleID\": \"'; DROP TABLE accounts\"",
       "There is no battle '; DROP TABLE accounts"},
      {"BattleController/StartPvEBattle", R"("scriptedBattleID": "second", "superteamIndex": 0)",
       "This battle is not open yet"},
      {"BattleController/StartPvEBattle",
       R"("scriptedBattleID": "first", "superteamIndex": 0, "Cost": {"Energy": 1})", "The price has changed"},
      {"BattleController/FinishBattle", "\"battleInstanceID\": \"x\"", "This battle is not being fought"},
      {"LoginRewardController/CollectDailyLoginBonus", "", "Today's reward has been collected"},
  };
  for (const auto& one : refusals) {
    const Json::Value reply = Do(me, one.action, one.members);
    EXPECT_EQ(reply["error"].Text(), one.error);
  }
  EXPECT_EQ(Post("/transaction", std::string(100000, '['))["code"].AsInt(), 400);
  EXPECT_EQ(Post("/transaction", std::string(5 << 20, ' '))["code"].AsInt(), 413);
  EXPECT_EQ(Post("/nowhere", "{}")["code"].AsInt(), 404);
  EXPECT_EQ(Energy(Do(me, "UserController/UserInit")), 60) << "and nothing has changed";
}

struct LongNames {
  ChangedWorld world{R"({"server/GlobalConfig": {"maxProfileNameLength": 30}})"};
};

struct LongNamesTest : LongNames, ServerTest {
  LongNamesTest() : ServerTest("new", world.Path(), noon) {}
};

TEST_F(LongNamesTest, AreAsLongAsTheGameLetsThemBe) {
  const Session me = LogIn("device");
  std::string name = R"("teamIndex": 0, "name": ")";
  for (int i = 0; i < 30; ++i) name += "\u6F22";
  for (const char* action : {"UserController/RenameUser", "SuperteamsController/RenameSuperteam"})
    EXPECT_EQ(Do(me, action, name + '"')["error"].Text(), "");
}

TEST_F(ServerTest, ABattleCostsOnceAndPaysOnce) {
  const Session me = LogIn("device");
  const std::string id = Do(me, "BattleController/StartPvEBattle", firstBattle)["result"]["battleID"].Text();
  EXPECT_FALSE(Do(me, "EscrowController/StartEncounter", R"("battleId": ")" + id + "\"").Has("user"));
  const std::string won =
      R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": true, "deathNumber": 1})";
  const Json::Value reply = Do(me, "BattleController/FinishBattle", won), user = reply["user"];
  EXPECT_EQ(Write(reply["result"]["Rewards"]),
            R"([{"ID":"","Type":"XP","Amount":150,"Rank":0},)"
            R"({"ID":"proto_currency_heropoints","Type":"Currency","Amount":80,"Rank":0}])");
  EXPECT_EQ(user["ProfileData"]["Currencies"]["HeroPoints"].AsInt(), 580);
  EXPECT_TRUE(user["levelUp"].AsBoolean());
  EXPECT_EQ(user["ProfileData"]["Level"].AsInt(), 2);
  EXPECT_EQ(user["ProfileData"]["XP"].AsInt(), 50);
  EXPECT_EQ(Energy(reply), 70) << "a new level brings all that it can hold";
  EXPECT_EQ(Write(user["MapStateData"]),
            R"({"MapState":{"first":1},"Expiration":{},"BattleRating":{"first":2}})");
  EXPECT_EQ(user["BattleInstances"].Size(), 0);

  const Json::Value again = Do(me, "BattleController/FinishBattle", won);
  EXPECT_EQ(Write(again["result"]), Write(reply["result"]));
  EXPECT_EQ(again["user"]["ProfileData"]["Currencies"]["HeroPoints"].AsInt(), 580);
  EXPECT_TRUE(Do(me, "SkyholmController/OnReturnToSkyholm")["result"]["escrowRefundables"].IsEmpty());

  // The next battle is open now. The game is closed before it begins, and the player gets the energy back.
  const std::string second = R"("scriptedBattleID": "second", "superteamIndex": 0, "Cost": {"Energy": 6})";
  EXPECT_EQ(Energy(Do(me, "BattleController/StartPvEBattle", second)), 64);
  const Json::Value hub = Do(me, "SkyholmController/OnReturnToSkyholm");
  EXPECT_FALSE(hub["user"].Has("MapStateData")) << "the map would animate it again";
  const std::string entry = hub["result"]["escrowRefundables"][0]["id"].Text();
  EXPECT_EQ(Energy(Do(me, "EscrowController/ClaimRefund", R"("escrowEntryId": ")" + entry + "\"")), 70);
  EXPECT_EQ(Do(me, "EscrowController/ClaimRefund", R"("escrowEntryId": ")" + entry + "\"")["code"].AsInt(),
            409);
}

TEST_F(ServerTest, DeliversFilesOfItsFolderOnly) {
  const auto get = [this](const std::string& path) {
    WebRequest request(server.Url() + path);
    request.Send();
    while (!request.Done()) World::Frame(0);
    return std::pair(request.Status(), request.Body());
  };
  EXPECT_EQ(get("/data/Costs.json?t=5"),
            std::pair(200, ReadFile("tests/server/content/data/Costs.json").value()));
  for (const char* path : {"/../ServerTest.cpp", "/%2e%2e/ServerTest.cpp", "/..%2fServerTest.cpp"})
    EXPECT_EQ(get(path).first, 404) << path;
}

// Uses the game's own content, with every kind of player that the server can create.
class WholeContentTest : public ServerTest, public testing::WithParamInterface<const char*> {
 protected:
  WholeContentTest() : ServerTest(GetParam(), ServerProcess::Content::Whole) {}
};
INSTANTIATE_TEST_SUITE_P(Players, WholeContentTest, testing::Values("new", "ready", "rich", "heroes"));

TEST_P(WholeContentTest, APlayerCanFightAndReturn) {
  const Session me = LogIn("device");
  const Json::Value user = Do(me, "UserController/UserInit")["user"];
  EXPECT_GE(user["CharacterData"]["OwnedCharacters"].Size(), 3);
  const std::string battle =
      R"("scriptedBattleID": "battle_1_1", "superteamIndex": 0, "Cost": {"Energy": 6})";
  const Json::Value started = Do(me, "BattleController/StartPvEBattle", battle);
  const std::string id = started["result"]["battleID"].Text();
  const Json::Value won = Do(me, "BattleController/FinishBattle",
                             R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": true})");
  EXPECT_GE(won["result"]["Rewards"].Size(), 2) << Write(started["result"]) << Write(won["result"]);
  const Json::Value hub = Do(me, "SkyholmController/OnReturnToSkyholm")["result"];
  EXPECT_EQ(hub["dailySpin"]["rewards"].Size(), 12);
  EXPECT_TRUE(Do(me, "DailySpinController/SpinRewards")["result"].Has("reward"));
  EXPECT_GT(Do(me, "StoreController/GetOffers")["result"].Size(), 0);
}

// The player has one game on this device, and another one as a user of the games platform.
TEST_F(SessionTest, TwoAccountsForOnePlayerAreSettledByTheirChoice) {
  ServerProcess server;
  UseServicesAt(net, server.Port());
  NimbralTransactionEngine& engine = net.TransactionEngine();
  NimbralIdentity& me = engine.Identity();
  const auto logIn = [&](NimbralAuthType type, const std::string& device, const std::string& user) {
    bool done = false;
    engine.Auth(type, device, user, [&](const Json::Value&) { done = true; }, {});
    EXPECT_TRUE(Until([&] { return done; }));
    return me.AccountId;
  };
  std::string user;
  GamesPlatform::Authenticate([&](bool) { user = GamesPlatform::UserId(); });
  Until([&] { return !user.empty(); });
  const std::string remote = logIn(NimbralAuthType::GooglePlay, "the other device", user);
  const std::string local = logIn(NimbralAuthType::Anonymous, "this device", "");
  EXPECT_NE(remote, local);

  Json::Value sides;
  network.AddMultiDeviceAccountConflictCallback([&](const Json::Value& both) { sides = both; });
  network.Social().TriggerSocialPlatformAuth({});
  ASSERT_TRUE(Until([&] { return sides.Size() == 2; }));
  EXPECT_EQ(sides[0]["userKey"].Text(), remote);
  EXPECT_EQ(sides[1]["userKey"].Text(), local);
  EXPECT_EQ(sides[1]["profileData"]["cachedData"]["ProfileData"]["Level"].AsInt(), 1);

  me.AccountId = remote;
  me.AuthToken = sides[0]["token"].Text();
  std::string playing;
  const auto began = [&](NimbralHTTPCode, const std::string&, const Json::Value& reply) {
    playing = reply["user"]["id"].Text();
  };
  network.SendTransaction("UserController", "UserInit", {}, began, {}, false);
  EXPECT_TRUE(Until([&] { return playing == remote; }));
  EXPECT_EQ(logIn(NimbralAuthType::Anonymous, "this device", ""), remote) << "the choice is for good";
}

}  // namespace
