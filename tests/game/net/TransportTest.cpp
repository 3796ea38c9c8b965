#include "json/Parser.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"

namespace {

class TransportTest : public ClientTest {
 protected:
  TransportTest() { UseServicesAt(net, server.Port()); }

  void Send(const std::string& action) {
    net.TransactionEngine().SendTransaction(
        "Controller", action, Json::Value::Object({{"action", "mine"}, {"assetVersion", 1}, {"count", 3}}),
        [this, action](const Json::Value& reply) { heard.push_back(action + " ok " + reply["n"].Text()); },
        [this, action](NimbralHTTPCode code, const Json::Value& reply) {
          heard.push_back(action + " " + std::to_string(static_cast<int>(code)) +
                          (reply.IsNull() ? " null" : ""));
        });
  }
  std::string TakeRequest() {
    std::optional<std::string> request;
    Until([&] { return (request = server.TakeRequest()).has_value(); });
    return request.value_or("");
  }
  std::vector<std::string> Heard() {
    Until([this] { return !heard.empty(); });
    return std::exchange(heard, {});
  }
  static std::string Header(const std::string& request, const std::string& name) {
    const size_t start = request.find("\r\n" + name + ": ");
    return start == request.npos ? ""
                                 : request.substr(start + name.size() + 4,
                                                  request.find("\r\n", start + 2) - start - name.size() - 4);
  }

  BadServer server;
  std::vector<std::string> heard;
};

using Lines = std::vector<std::string>;

TEST_F(TransportTest, SendsOneRequestAfterTheOther) {
  net.TransactionEngine().Identity().AuthToken = "secret";
  Send("A");
  Send("B");
  const std::string a = TakeRequest();
  EXPECT_TRUE(a.starts_with("POST /transaction HTTP/1.1"));
  EXPECT_EQ(Header(a, "Content-Type"), "application/json");
  EXPECT_EQ(Header(a, "x-vantor-game-id"), "game");
  EXPECT_EQ(Header(a, "auth-token"), "secret");
  EXPECT_EQ(a.find("auth-user-key"), a.npos) << "what is empty is not sent";
  EXPECT_EQ(Header(a, "x-vantor-transaction-id").size(), 12u);
  const Json::Value body = Json::Parser::Parse(a.substr(a.find("\r\n\r\n") + 4));
  EXPECT_EQ(Json::Writer::Write(body, false),
            R"({"action":"A","assetVersion":22,"count":3,"Platform":"Android","controller":"Controller"})");

  for (int i = 0; i < 5; ++i) Frame(0);
  EXPECT_FALSE(server.TakeRequest()) << "the second one waits";
  server.Reply(R"({"n": 1})", "200 OK", "X-Vantor-CAS-Token: next\r\n");
  const std::string b = TakeRequest();
  EXPECT_EQ(Heard(), Lines{"A ok 1"});
  EXPECT_EQ(Header(b, "x-vantor-cas-token"), "next");
  EXPECT_NE(Header(b, "x-vantor-transaction-id"), Header(a, "x-vantor-transaction-id"));
}

TEST_F(TransportTest, ReadsTheCodeOfAReply) {
  const struct {
    const char *body, *status, *heard;
  } cases[] = {
      {R"({"code": 200, "ir_code": 7000, "n": 5})", "500 No", "x ok 5"},
      {R"({"code": 412})", "200 OK", "x 412"},
      {R"({"n": 1})", "401 No", "x 401"},
      {"<html>busy</html>", "200 OK", "x 400 null"},
      {"", "204 Nothing", "x 204 null"},
      {"{\"n\": \"a\xFF\"}", "200 OK", "x ok a\uFFFD"},
  };
  for (const auto& one : cases) {
    Send("x");
    TakeRequest();
    server.Reply(one.body, one.status);
    EXPECT_EQ(Heard(), Lines{one.heard});
  }
}

TEST_F(TransportTest, ASilentServerIsAskedSixTimesForTheSameThing) {
  class Poor : public Tracked, public INimbralEventHandler {
   public:
    bool HandleNimbralEvent(const NimbralEvent&) override { return ++times; }
    int times = 0;
  } poor;
  net.EventManager().AddHandler(&poor, NimbralEvents::PoorNetworkConnection);

  Send("x");
  const std::string first = TakeRequest();
  std::vector<int> askedAt;
  int second = 0;
  while (!net.TransactionEngine().InProgress()->IsDone() && second < 200) {
    ++second;
    const int32_t before = net.TransactionEngine().InProgress()->NumRetries();
    Frame(1.001f);
    if (net.TransactionEngine().InProgress()->NumRetries() == before) continue;
    askedAt.push_back(second);
    EXPECT_EQ(Header(TakeRequest(), "x-vantor-transaction-id"), Header(first, "x-vantor-transaction-id"));
  }
  EXPECT_EQ(askedAt, (std::vector{15, 30, 45, 60, 75}));
  EXPECT_EQ(second, 90);
  EXPECT_EQ(poor.times, 1) << "only the first time says so";
  EXPECT_EQ(Heard(), Lines{"x 0 null"});

  // If the player retries, it is still the same transaction.
  net.TransactionEngine().RetryLastTransaction();
  EXPECT_EQ(Header(TakeRequest(), "x-vantor-transaction-id"), Header(first, "x-vantor-transaction-id"));
  server.Reply(R"({"n": 2})");
  EXPECT_EQ(Heard(), Lines{"x ok 2"});
  net.TransactionEngine().RetryLastTransaction();
  for (int i = 0; i < 5; ++i) Frame(0);
  EXPECT_FALSE(server.TakeRequest()) << "nothing is left to retry";
}

TEST_F(TransportTest, ADrippingReplyNeverTimesOut) {
  Send("x");
  TakeRequest();
  for (const char c : std::string("HTTP/1.1 200 OK\r\nContent-Length: 12\r\n\r\n")) {
    server.Send({&c, 1});
    Frame(0);
  }
  const NimbralTransaction& transaction = *net.TransactionEngine().InProgress();
  for (const char c : std::string(R"({"n": 12345})")) {
    const int64_t before = transaction.BytesDownloaded();
    Frame(10);
    server.Send({&c, 1});
    ASSERT_TRUE(Until([&] { return transaction.BytesDownloaded() != before; }));
  }
  EXPECT_EQ(Heard(), Lines{"x ok 12345"});
  EXPECT_FALSE(server.TakeRequest()) << "it was asked once";
}

TEST_F(TransportTest, AServiceThatNobodyNamedFailsInItsTurn) {
  net.TransactionEngine().SendRequest(
      "nowhere", "path", {}, {},
      [this](NimbralHTTPCode code, const Json::Value&) { heard.push_back(TextOf(code)); });
  Send("next");
  EXPECT_EQ(Heard(), Lines{"UNKNOWN"});
  TakeRequest();
  server.Reply(R"({"n": 1})");
  EXPECT_EQ(Heard(), Lines{"next ok 1"});
}

TEST_F(TransportTest, StatisticsSayWhatBecameOfEachTransaction) {
  net.Start({.gameId = "game", .useStatTracking = true});
  net.TransactionEngine().Auth(NimbralAuthType::GameCenter, "device", "user", {}, {});
  Send("aborted");
  EXPECT_TRUE(TakeRequest().ends_with(R"({"UUID":"user:device","type":"gameCenter"})"));
  server.Reply(R"({"code": 403, "ir_code": 7107})");
  TakeRequest();
  net.TransactionEngine().InProgress()->Abort();
  EXPECT_EQ(Heard(), Lines{"aborted 0 null"});

  const std::vector<NimbralTransactionStat>& stats = net.TransactionEngine().Stats();
  ASSERT_EQ(stats.size(), 2u);
  EXPECT_EQ(stats[0].result, NimbralTransactionResult::Failed);
  EXPECT_EQ(stats[0].httpResponseCode, NimbralHTTPCode::OK);
  EXPECT_EQ(stats[0].responseCode, NimbralResponseCode::ERROR_BANNED);
  EXPECT_EQ(stats[0].bytesReceived, 30);
  EXPECT_EQ(stats[1].result, NimbralTransactionResult::Errored);
}

TEST_F(TransportTest, ThePlatformsRequestUnpacksAndGivesUpByItself) {
  const auto send = [this] {
    std::unique_ptr<INimbralWebRequest> request = NimbralWebRequestFactory::Create(
        NimbralWebRequestType::PlatformHTTPRequest, {"http", "127.0.0.1", server.Port(), ""});
    request->SetTimeout(100);
    request->Send("{}");
    EXPECT_EQ(Header(TakeRequest(), "User-Agent"), "NimbralNet");
    return request;
  };
  const auto packed = send();
  server.Reply({"\x78\x9c\xab\xae\x05\x00\x01\x75\x00\xf9", 10}, "200 OK", "Content-Encoding: deflate\r\n");
  EXPECT_TRUE(Until([&] { return packed->IsDone(); }));
  EXPECT_EQ(packed->ResponseData(), "{}");

  const auto unanswered = send();
  EXPECT_FALSE(unanswered->IsDone());
  Frame(101);
  EXPECT_TRUE(Until([&] { return unanswered->IsDone(); }));
  EXPECT_TRUE(unanswered->IsError());
  EXPECT_EQ(unanswered->ResponseData(), std::nullopt);
}

TEST_F(TransportTest, BrokenLinesAreFailuresThatCanBeRetried) {
  const std::function<void()> breaks[] = {
      [this] { server.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{\"code\": 200"); },
      [this] { server.Send("\x01\x02 nonsense\r\n\r\n"); },
      [] {},
  };
  for (const auto& breakIt : breaks) {
    Send("x");
    TakeRequest();
    breakIt();
    server.Cut();
    EXPECT_EQ(Heard(), Lines{"x 0 null"});
  }
  net.TransactionEngine().RetryLastTransaction();
  for (int i = 0; i < 3; ++i) {
    TakeRequest();
    server.Reply("{\"n\": " + std::to_string(i) + "}");
    EXPECT_EQ(Heard(), Lines{"x ok " + std::to_string(i)});
  }
  server.Refuse();
  server.Cut();
  Send("y");
  EXPECT_EQ(Heard(), Lines{"y 0 null"});
}

TEST_F(TransportTest, ASecondAnswerIsNobodysAnswer) {
  Send("A");
  Send("B");
  TakeRequest();
  server.Send(
      "HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\n{\"n\": 1}HTTP/1.1 200 OK\r\nContent-Length: "
      "8\r\n\r\n{\"n\": 9}");
  EXPECT_EQ(Heard(), Lines{"A ok 1"});
  TakeRequest();
  server.Reply(R"({"n": 2})");
  EXPECT_EQ(Heard(), Lines{"B ok 2"});
}

TEST_F(TransportTest, ACallbackThatThrowsIsCalledOnce) {
  int calls = 0;
  net.TransactionEngine().SendTransaction(
      "C", "A", {}, [&](const Json::Value&) { throw std::runtime_error(std::to_string(++calls)); }, {});
  Send("next");
  TakeRequest();
  server.Reply("{}");
  EXPECT_THROW(Until([&] { return calls > 0; }), std::runtime_error);
  TakeRequest();
  server.Reply(R"({"n": 1})");
  EXPECT_EQ(Heard(), Lines{"next ok 1"});
  EXPECT_EQ(calls, 1);
}

TEST_F(TransportTest, ANewLoginStandsForTheFailedOnes) {
  NimbralTransactionEngine& engine = net.TransactionEngine();
  const auto login = [&] {
    engine.Auth(
        NimbralAuthType::Anonymous, "device", "", [this](const Json::Value&) { heard.push_back("in"); },
        [this](NimbralHTTPCode, const Json::Value&) { heard.push_back("out"); });
  };
  for (int i = 0; i < 2; ++i) {
    login();
    EXPECT_TRUE(TakeRequest().starts_with("POST / HTTP/1.1"));
    server.Cut();
    EXPECT_EQ(Heard(), Lines{"out"});
  }
  engine.RetryLastTransaction();
  EXPECT_EQ(engine.PendingRequestCount(), 1);
  const std::string request = TakeRequest();
  EXPECT_NE(request.find(R"({"UUID":"device","type":"anonymous","assetVersion":22,"Platform":"Android"})"),
            request.npos);
  engine.Identity().CasToken = "old";
  server.Reply(R"({"code": 200, "account_id": "me", "token": "t"})", "200 OK", "x-vantor-cas-token: new\r\n");
  EXPECT_EQ(Heard(), Lines{"in"});
  EXPECT_TRUE(engine.IsAuthenticated());
  EXPECT_EQ(engine.Identity().AccountId, "me");
  EXPECT_EQ(engine.Identity().CasToken, "old");
}

TEST_F(TransportTest, TheInfoServiceNamesTheServices) {
  std::vector<std::string> answers;
  const auto discover = [&](bool usePost) {
    Routine routine = InfoService::GetEnvironmentConfiguration(
        {"build", "uuid 1"}, "http://127.0.0.1:" + std::to_string(server.Port()) + "/",
        [&](const std::string& problem) { answers.push_back(problem); }, usePost, usePost, nullptr);
    routine.Step();
    const std::string request = TakeRequest();
    server.Reply(usePost ? R"({"name": "staging", "defaultUrl": "https://fallback", "gameId": "x",
                              "auth": {"url": "https://authhost", "port": "443"}, "transaction": {"port": 8443},
                              "plain": {"url": "host"}})"
                         : "<html>");
    Until([&] { return !routine.Step(); });
    return request;
  };
  const std::string request = discover(true);
  EXPECT_TRUE(request.starts_with("POST //api/v1/getenvironmentconfig HTTP/1.1"));
  EXPECT_NE(request.find("\r\n\r\ngameId=VORSK&buildId=build&uuid=uuid%201&playerId="), request.npos);
  EXPECT_EQ(answers, Lines{""});
  EXPECT_TRUE(InfoService::isValidProductionEnvironment);
  EXPECT_FALSE(InfoService::isExternalEnvironment);

  net.SetupServerEnvironment("staging");
  const auto address = [this](const char* service) {
    return net.Endpoint().TryGetServiceHost(service).value_or(NimbralHost()).ToString();
  };
  EXPECT_EQ(address("auth"), "https://authhost:443");
  EXPECT_EQ(address("transaction"), "https://fallback:8443");
  EXPECT_EQ(address("plain"), "host:0");
  EXPECT_FALSE(net.Endpoint().TryGetServiceHost("gameId"));

  answers.clear();
  EXPECT_TRUE(discover(false).starts_with("GET / HTTP/1.1"));
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_TRUE(answers[0].starts_with("Error parsing Environment Configuration Data: <html> : "));
}

}  // namespace
