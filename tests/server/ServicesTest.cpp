#include <thread>

#include "engine/content/FileSet.h"
#include "engine/web/Socket.h"
#include "server/Database.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ServerFixture.h"

namespace {

class ServerServicesTest : public ServerTest {
 protected:
  // Sends bytes that no client would send. Returns the reply up to `until`, or to the end of the connection.
  static std::string Exchange(Socket& socket, const std::string& bytes, std::string_view until) {
    socket.Send(bytes);
    std::string reply;
    for (int i = 0; i < 20000 && reply.find(until) == reply.npos && socket.Now() != Socket::State::Closed;
         ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      socket.Poll();
      reply += socket.Receive();
    }
    return reply;
  }
  static std::string Exchange(int port, const std::string& bytes, std::string_view until = "}") {
    Socket socket;
    socket.Connect("127.0.0.1", port);
    return Exchange(socket, bytes, until);
  }
  Json::Value SignIn(const std::string& device, const std::string& user) {
    return Post("/", R"({"type": "googlePlay", "UUID": ")" + device + R"(", "socialId": ")" + user + "\"}");
  }
  Json::Value Say(const Session& session, const std::string& text, const std::string& id = "") {
    return Do(session, "ChatController/Send",
              R"("channelId": "Global", "lastSeenIndex": 0, "message": ")" + text + "\"", id);
  }
  bool HasWrittenDown(const std::string& secret) const {
    const Folder folder(server.Folder());
    return std::ranges::any_of(folder.Names(), [&](const std::string& name) {
      return folder.Read(name).value().find(secret) != std::string::npos;
    });
  }

  const std::string global = R"("channelId": "Global")";
};

TEST_F(ServerServicesTest, WhenTheDiskHasDamagedTheGameItGoesOnFromTheLastStart) {
  const std::string players = server.Folder() + "/players.db";
  Do(LogIn("mine"), "ChatController/Subscribe", global);
  Say(LogIn("mine"), "hello");
  server.Restart();
  Say(LogIn("mine"), "lost");
  server.Kill();
  std::string bytes = ReadFile(players).value();
  bytes.replace(4096, 24000, 24000, 'x');
  ASSERT_TRUE(WriteFile(players, bytes));
  ASSERT_TRUE(WriteFile(server.Folder() + "/events.db", std::string(8192, 'x')));
  server.Restart();
  EXPECT_EQ(Say(LogIn("mine"), "again")["result"]["messages"].Size(), 2);
}

// Closing the terminal kills the server. Files that it leaves behind must not be read as part of the backup.
TEST_F(ServerServicesTest, ABackupTakesTheWholePlaceOfWhatAKilledServerHasLeft) {
  const std::string players = server.Folder() + "/players.db";
  Do(LogIn("mine"), "ChatController/Subscribe", global);
  server.Kill();
  const std::string backup = ReadFile(players).value();
  server.Restart();
  EXPECT_EQ(Say(LogIn("mine"), "hello")["result"]["messages"].Size(), 1);
  server.Kill();
  ASSERT_TRUE(WriteFile(players, backup));
  server.Restart();
  EXPECT_EQ(Say(LogIn("mine"), "again")["result"]["messages"].Size(), 1);
}

TEST_F(ServerServicesTest, ARequestThatComesAgainGetsTheSameReply) {
  const std::string login = R"({"UUID": "mine", "type": "anonymous"})";
  const Headers once = {{"x-vantor-transaction-id", "once"}};
  const Json::Value first = Post("/", login, once);
  EXPECT_EQ(WriteWithoutTime(Post("/", login, once)), WriteWithoutTime(first));
  const Json::Value others = Post("/", R"({"UUID": "other", "type": "anonymous"})", once);
  const Session me{first["account_id"].Text(), first["token"].Text()};
  const Session other{others["account_id"].Text(), others["token"].Text()};
  EXPECT_NE(me.account, other.account) << "knowing an id gives nobody the reply of another";

  const Json::Value refused = Do(me, "ChatController/RequestRealtime", global, "early");
  EXPECT_EQ(refused["error"].View(), "You have not joined this channel");
  Do(me, "ChatController/Subscribe", global, "join");
  const Json::Value said = Say(me, "hello", "hello");
  for (int i = 0; i < 70; ++i) {
    const std::string id = std::to_string(i);
    Do(other, "UserController/MarkAsSeen", R"("seen": ")" + id + "\"", id);
    Do(me, "ChatController/List", "", "list" + id);
    Do(me, "SkyholmController/OnReturnToSkyholm", "", "hub" + id);
  }
  EXPECT_EQ(Say(other, "me too", "hello")["result"]["messages"].Size(), 2);

  const Session later = LogIn("mine");
  EXPECT_EQ(WriteWithoutTime(Do(later, "ChatController/RequestRealtime", global, "early")),
            WriteWithoutTime(refused));
  for (int i = 0; i < 70; ++i) Say(later, "", "refused" + std::to_string(i));
  EXPECT_EQ(WriteWithoutTime(Say(later, "hello", "hello")), WriteWithoutTime(said));
  EXPECT_EQ(Say(later, "again")["result"]["messages"].Size(), 3);
}

TEST_F(ServerServicesTest, OnAFullDiskNothingHappensByHalves) {
  const Session me = LogIn("device");
  Do(me, "ChatController/Subscribe", global);
  server.LimitFiles(1000);
  EXPECT_EQ(Say(me, "lost", "id")["code"].AsInt(), 500);
  server.LimitFiles(RLIM_INFINITY);
  const Json::Value messages = Say(me, "kept", "id")["result"]["messages"];
  ASSERT_EQ(messages.Size(), 1);
  EXPECT_EQ(messages[0]["msg"].View(), "kept");
}

TEST_F(ServerServicesTest, HostileRequestsAreAnsweredAndDoNoHarm) {
  const auto post = [](const std::string& path, const std::string& body, const std::string& header = "") {
    return "POST " + path + " HTTP/1.1\r\n" + header + "Content-Length: " + std::to_string(body.size()) +
           "\r\n\r\n" + body;
  };
  const std::pair<std::string, int> requests[] = {
      {"\x01\xFF nonsense\r\n\r\n", 400},
      {"GET / HTTP/1.1\r\nRange: bytes=0-,0-,0-\r\n\r\n", 416},
      {"DELETE /transaction HTTP/1.1\r\n\r\n", 405},
      {"POST /transaction HTTP/1.1\r\n\r\n", 411},
      {"POST /transaction HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", 411},
      {post("/transaction", "", "Content-Encoding: gzip\r\n"), 415},
      {post(std::string(8000, '/'), "{}"), 404},
      {"GET /" + std::string(9000, 'x') + " HTTP/1.1\r\n\r\n", 414},
      {post("/transaction", "[]"), 400},
      {post("/transaction", R"({"controller": {}, "action": [1]})"), 404},
      {post("/transaction", R"({"controller": "a\nforged 200", "action": "b"})"), 404},
      {post("/", R"({"UUID": 7, "type": "anonymous"})"), 400},
      {post("/", R"({"UUID": ")" + std::string(201, 'x') + R"(", "type": "anonymous"})"), 400},
      {post("/", R"({"UUID": "a", "type": "root"})"), 400},
      {post("/", R"({"UUID": "a", "type": "googlePlay"})"), 400},
      {post("/registerDevice", "{}"), 401},
      {post("/registerDevice", "{}", "auth-user-key: ' OR ''='\r\nauth-token: ' OR ''='\r\n"), 401},
  };
  const Session me = LogIn("'); DROP TABLE accounts; --");
  for (const auto& [request, code] : requests) {
    const std::string reply = Exchange(server.Port(), request, "\"}");
    EXPECT_NE(reply.find("{\"code\":" + std::to_string(code)), reply.npos) << request.substr(0, 80) << reply;
  }
  EXPECT_EQ(server.Log().find("\nforged"), std::string::npos);
  Do(me, "UnhandledExceptionController/OnError", R"("message": "No%20way%3A%2050%25%0Aforged")");
  EXPECT_NE(server.Log().find("error in the game: No way: 50% forged\n"), std::string::npos);

  const std::string channel = R"("channelId": "' OR 1; --")";
  Do(me, "ChatController/Subscribe", channel);
  const Json::Value said =
      Do(me, "ChatController/Send", channel + ", \"lastSeenIndex\": 0, \"message\": \"\x01\xFF\U0001F600\"");
  EXPECT_EQ(said["result"]["messages"][0]["msg"].View(), "\x01\uFFFD\U0001F600");
  EXPECT_EQ(said["result"]["memberList"][0]["id"].Text(), me.account);
}

TEST_F(ServerServicesTest, AConflictIsForTheDeviceThatMetIt) {
  const std::string remote = SignIn("other device", "user")["account_id"].Text();
  const Session local = LogIn("this device");
  const auto meet = [&] {
    const Json::Value data = SignIn("this device", "user")["message"]["data"];
    return Session{data["account_B_id"].Text(), data["account_B_token"].Text()};
  };
  EXPECT_EQ(meet().account, remote);
  const Session elsewhere = LogIn("other device");
  EXPECT_TRUE(Do(elsewhere, "AuthController/GetConflictInfo").Has("error"))
      << "it would get the token of an account that it never had";
  Do(elsewhere, "UserController/UserInit");
  EXPECT_EQ(LogIn("this device").account, local.account) << "and it does not choose for others";

  const Session here = meet();
  const Json::Value sides = Do(here, "AuthController/GetConflictInfo", "", "id")["result"];
  EXPECT_EQ(Write(Do(here, "AuthController/GetConflictInfo", "", "id")["result"]), Write(sides));
  const Session kept{sides[1]["userKey"].Text(), sides[1]["token"].Text()};
  EXPECT_EQ(Do(kept, "UserController/UserInit")["user"]["id"].Text(), local.account);
  Do(here, "UserController/UserInit");
  EXPECT_EQ(LogIn("this device").account, local.account) << "the first choice stands";

  for (const std::string& secret : {here.token, kept.token, std::string("this device")})
    EXPECT_FALSE(HasWrittenDown(secret)) << secret;
}

TEST_F(ServerServicesTest, TheChatSocketTellsOnlyTheInvitedWhatWasReallySaid) {
  const int port = Post("//api/v1/getenvironmentconfig", "")["chat_broadcast"]["port"].AsInt();
  const Session me = LogIn("device");
  Do(me, "ChatController/Subscribe", global);
  const auto handshake = [](const std::string& path) {
    return "GET /" + path + " HTTP/1.1\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n";
  };
  const std::string invited = handshake(Do(me, "ChatController/RequestRealtime", global)["result"].Text());
  EXPECT_TRUE(Exchange(port, handshake("guessed")).starts_with("HTTP/1.1 403"));
  EXPECT_EQ(Exchange(port, std::string(100000, 'x')), "");

  Socket socket;
  socket.Connect("127.0.0.1", port);
  EXPECT_TRUE(Exchange(socket, invited, "\r\n\r\n")
                  .ends_with("Sec-WebSocket-Accept: s3pPLMBiTxaQ9kYGzzhZRbK+xOo=\r\n\r\n"));
  EXPECT_TRUE(Exchange(port, invited).starts_with("HTTP/1.1 403")) << "an invitation is good once";

  Do(me, "ChatController/Send", global + R"(, "message": "refused", "lastSeenIndex": "none")");
  Say(me, "said");
  const std::string heard = Exchange(socket, "", "said");
  EXPECT_EQ(heard.find("refused"), heard.npos);
  EXPECT_NE(heard.find(R"("msg":"said")"), heard.npos);

  const std::string unused = handshake(Do(me, "ChatController/RequestRealtime", global)["result"].Text());
  Do(me, "ChatController/Unsubscribe", global);
  const Session other = LogIn("other");
  Do(other, "ChatController/Subscribe", global);
  Say(other, "behind my back");
  EXPECT_EQ(Exchange(socket, "", "behind"), "");
  EXPECT_TRUE(Exchange(port, unused).starts_with("HTTP/1.1 403"));
}

TEST_F(ServerServicesTest, ChatSkipsNoMessage) {
  const Session me = LogIn("device"), reader = LogIn("reader");
  Do(me, "ChatController/Subscribe", global);
  for (const char* text : {"1", "2", "3", "4", "5"}) Say(me, text);
  const auto page = [&](const std::string& after) {
    const Json::Value reply =
        Do(reader, "ChatController/Poll", global + R"(, "numToReturn": 2, "lastSeenIndex": )" + after);
    std::string texts = reply["error"].Text();
    for (const Json::Value message : reply["result"]["messages"].Elements()) texts += message["msg"].Text();
    return texts;
  };
  EXPECT_EQ(page("0"), "45");
  EXPECT_EQ(page("1"), "23");
  EXPECT_TRUE(page("-1").starts_with("\"lastSeenIndex\" must be"));
}

TEST_F(ServerServicesTest, WhoLooksIntoEveryRoomIsHeardInTheLast) {
  const Session me = LogIn("device");
  const auto joined = [&] { return Write(Do(me, "ChatController/Subscriptions")["result"]); };
  for (int room = 1; room <= 33; ++room)
    Do(me, "ChatController/Subscribe", R"("channelId": ")" + std::to_string(room) + "\"");
  EXPECT_TRUE(joined().starts_with(R"(["2","3",)") && joined().ends_with(R"(,"33"])")) << joined();
  EXPECT_EQ(Say(me, "hello")["result"]["messages"].Size(), 1) << "and in any to which he comes back";
}

TEST_F(ServerServicesTest, NoTwoPlayersHaveAHeroOfTheSameId) {
  const auto firstHero = [&](const char* device) {
    return Do(LogIn(device), "UserController/UserInit")["user"]["CharacterData"]["OwnedCharacters"][0]["ID"]
        .Text();
  };
  EXPECT_NE(firstHero("mine"), firstHero("other"));
}

struct WrongClockTest : ServerTest {
  static constexpr int64_t day = 86400, sunday = 1798387200 + 20 * 3600;
  WrongClockTest() : ServerTest("ready", "", sunday) {}

  std::string TakeGift() { return Do(me, "LoginRewardController/CollectDailyLoginBonus")["error"].Text(); }
  // Checks that everything that a new day brings is available. Returns the game's own time.
  int64_t Play(int64_t clock) {
    server.RestartAt(clock);
    EXPECT_EQ(TakeGift(), "");
    const Json::Value turn = Do(me, "DailySpinController/SpinRewards", R"("Cost": {})");
    EXPECT_EQ(turn["error"].Text(), "");
    return turn["serverNow"].AsLong();
  }

  const Session me = LogIn("me");
};

TEST_F(WrongClockTest, AnEveningWithItCostsNoDayAndBringsNoneTwice) {
  // Not a whole day: a clock that is a day behind would then seem to be in the same evening as before.
  constexpr int64_t pause = day - 1800;
  int64_t first = sunday;
  for (const int64_t wrong :
       {600L, day, 29 * day / 10, 10 * day, 40000 * day, -3600L, -day, -10 * day, -9800 * day}) {
    SCOPED_TRACE(wrong);
    first += 28 * day;
    int64_t last = Play(first);
    EXPECT_NEAR(last, first, 5) << "the days that it was ahead have been given back";
    for (int32_t evening = 1; evening <= 5; ++evening) {
      const int64_t now = Play(first + evening * pause + (evening == 1 ? wrong : 0));
      EXPECT_GT(now / day, last / day);
      EXPECT_GT(now, last + day / 2) << "there is energy again";
      last = now;
    }
    server.RestartAt(first + 5 * pause - 300);
    EXPECT_EQ(TakeGift(), "Today's reward has been collected") << "a clock that was a little fast";
  }
}

TEST_F(WrongClockTest, WhoseClockBeginsAnewEachTimeHasANewDayEachTime) {
  constexpr int64_t year2000 = 946684800;
  Play(sunday + day);
  for (int32_t evening = 0; evening < 3; ++evening) {
    Play(year2000);
    server.RestartAt(year2000 + 120);
    EXPECT_EQ(TakeGift(), "Today's reward has been collected");
    Do(me, "UserController/UserInit");
  }
}

// Before the game had its own clock, it followed the machine's clock, even backwards. Everything that had
// been done at a later time then had to wait.
TEST_F(WrongClockTest, WhoHasBeenAheadBeforeGoesOnFromThere) {
  const int64_t last = Play(sunday + 10 * day);
  server.Kill();
  Database(server.Folder() + "/players.db").Run("DROP TABLE clock");
  EXPECT_GT(Play(sunday + day), last);
}

TEST_F(WrongClockTest, WhoBeginsWithItComesToTheRightDay) {
  const auto change = [this](const char* statement) {
    server.Kill();
    Database(server.Folder() + "/players.db").Run(statement);
  };
  const auto timeAt = [this](int64_t clock) {
    server.RestartAt(clock);
    return Do(me, "LoginRewardController/UpdateUser")["serverNow"].AsLong();
  };
  for (const int64_t first : {0L, 946684800L, 60000 * day}) {
    change("UPDATE clock SET latest = 0, ahead = 0");  // as in a new game
    timeAt(first);
    EXPECT_NEAR(timeAt(sunday), sunday, 5) << "after " << first;
  }
  // Before the game had its own clock, players whose machine always started in 2000 played in that year.
  change(R"(UPDATE accounts SET
      state = json_set(state, '$.Hidden.Missions', json('{"a": {"Ended": 946684800}}')))");
  change("DROP TABLE clock");
  EXPECT_NEAR(timeAt(sunday), sunday, 5);
}

// Uses the game's own client, with a server that is killed at random moments.
TEST_F(SessionTest, NothingIsLostAndNothingHappensTwiceWhenTheServerIsKilled) {
  ServerProcess server;
  UseServicesAt(net, server.Port());
  bool lineIsLost = false;
  network.AddReachabilityChangedCallback([&](bool) { lineIsLost = true; });
  Json::Value result;
  const auto send = [&](const char* action, const std::string& message) {
    result = {};
    const Json::Value body =
        Json::Value::Object({{"channelId", "Global"}, {"message", message}, {"lastSeenIndex", 0}});
    const auto keep = [&](NimbralHTTPCode, const std::string&, Json::Value reply) {
      result = reply["result"];
    };
    network.SendTransaction("ChatController", action, body, keep, {}, true);
  };
  const auto answered = [&] {
    if (std::exchange(lineIsLost, false))
      net.TransactionEngine().RetryLastTransaction();  // as the player would do
    return !result.IsNull();
  };
  network.Login({});
  send("Subscribe", "");
  ASSERT_TRUE(Until(answered));

  std::string expected;
  for (int round = 0; round < 20; ++round) {
    send("Send", std::to_string(round));
    expected += std::to_string(round) + " ";
    for (int i = 0; i < 3; ++i) {
      app.Update();
      World::Frame(0);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(round * round * 20));
    server.Kill();
    NimbralTransaction* const running = net.TransactionEngine().InProgress();
    if (running && round % 2 == 1) running->Abort();  // also loses a reply that was on its way
    server.Restart();
    ASSERT_TRUE(Until(answered));
  }
  std::string kept;
  for (const Json::Value message : result["messages"].Elements()) kept += message["msg"].Text() + " ";
  EXPECT_EQ(kept, expected);
  EXPECT_EQ(network.BlockingConnectionCount(), 0);
}

}  // namespace
