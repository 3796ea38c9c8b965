#include "engine/services/GamesPlatform.h"
#include "json/Parser.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"

namespace {

class GatewayTest : public SessionTest, public IEventListener {
 protected:
  GatewayTest() {
    UseServicesAt(net, server.Port());
    EventManager& events = app.GetEventManager();
    events.AddListener(this, NetworkManager::EventNetworkBlockingConnectionsChanged);
    events.AddListener(this, NetworkManager::ServerTimeDeltaChanged);
    Log::Listen({this, &GatewayTest::Read});
  }
  ~GatewayTest() override {
    Log::Unlisten({this, &GatewayTest::Read});
    GamesPlatform::SetAccepting(true);
  }
  void Read(const std::string& text, const std::string&, LogKind) { log += text; }

  bool HandleEvent(const IEvent& event) override {
    if (const int32_t* count = event.Read(NetworkManager::EventNetworkBlockingConnectionsChanged))
      said += "waiting" + std::to_string(*count) + " ";
    if (event.Is(NetworkManager::ServerTimeDeltaChanged)) said += "time ";
    return false;
  }
  void Send(const std::string& name, bool blocking = false) {
    network.SendTransaction(
        name, "Do", {},
        [this, name](NimbralHTTPCode, const std::string&, const Json::Value&) { said += name + " "; },
        [this, name](NimbralHTTPCode code, const std::string& error) {
          said += name + " " + TextOf(code) + " " + error + " ";
        },
        blocking);
  }
  // Sends this answer to the next request, and returns the body of the request.
  Json::Value Answer(std::string_view reply, std::string_view status = "200 OK") {
    std::optional<std::string> request;
    if (!Until([&] { return (request = server.TakeRequest()).has_value(); })) return {};
    server.Reply(reply, status);
    return Json::Parser::Parse(request->substr(request->find("\r\n\r\n") + 4));
  }
  void SignIn() {
    network.Social().TriggerSocialPlatformAuth(
        [this](bool success, NimbralHTTPCode code, const Json::Value&) {
          said += (success ? "yes " : "no ") + TextOf(code) + " ";
        });
  }
  std::string Said() {
    Until([this] { return !said.empty() && net.TransactionEngine().InProgressCount() == 0; });
    return std::exchange(said, "");
  }

  static constexpr std::string_view account = R"({"code": 200, "account_id": "one", "token": "sesame"})";
  BadServer server;
  std::string said, log;
};

TEST_F(GatewayTest, KeepsTheServersTime) {
  Clock::SetUtcMilliseconds(1'700'000'000'000);
  for (const char* heard : {"time A ", "A "}) {
    Send("A");
    Answer(R"({"code": 200, "serverNow": 1700000090})");
    EXPECT_EQ(Said(), heard);
    EXPECT_EQ(network.CurrentServerTimeUtc(), 1'700'000'090);
  }
  Send("B");
  Answer(R"({"code": 200})");
  EXPECT_EQ(Said(), "B ") << "a reply without a time changes nothing";
  Clock::SetUtcMilliseconds(std::nullopt);
}

TEST_F(GatewayTest, CountsWhatThePlayerWaitsFor) {
  Send("A", true);
  Send("B", true);
  Send("C");
  EXPECT_EQ(std::exchange(said, ""), "waiting1 waiting2 ");
  Answer("{}");
  EXPECT_TRUE(Until([this] { return said == "waiting1 A "; })) << said;
  said = "";
  network.PurgeBlockingTransactions();
  EXPECT_EQ(std::exchange(said, ""), "waiting0 ");
  Answer("{}");
  EXPECT_TRUE(Until([this] { return said == "B "; })) << "still answered, no longer counted";
}

TEST_F(GatewayTest, LeavesTheAccountToWhoeverHasIt) {
  network.AddSimultaneousAccountAccessCallback(
      [this](const Json::Value& result) { said += "elsewhere " + result.Text() + " "; });
  network.AddReachabilityChangedCallback(
      [this](bool connected) { said += connected ? "line " : "no line "; });
  network.AddMultiDeviceAccountConflictCallback(
      [this](const Json::Value& sides) { said += "conflict " + sides[0].Text() + " "; });

  Send("A");
  Answer(R"({"code": 401, "result": "who"})");
  EXPECT_EQ(Said(), R"(elsewhere who A UNAUTHORIZED {"code":401,"result":"who"} )");
  Send("A");
  Answer("<html>");
  EXPECT_EQ(Said(), "A BAD_REQUEST null ");
  Send("A");
  Answer(R"({"code": 499, "error": ["a\\b"]})");
  EXPECT_EQ(Said(), R"(A 499 {"code":499,"error":["a\\b"]} )") << "it reads as JSON again";

  Send("A");
  Answer(R"({"code": 412, "error": {"data": {"account_B_id": "B", "account_B_token": "sesame"}}})");
  const Json::Value question = Answer(R"({"code": 200, "result": ["other", "mine"]})");
  EXPECT_EQ(question["action"].View(), "GetConflictInfo");
  EXPECT_EQ(question["error"]["data"]["account_B_id"].View(), "B") << "the whole reply goes back";
  EXPECT_TRUE(Said().ends_with("conflict other "));
  EXPECT_TRUE(NetworkManager::IsInAccountConflict());
  EXPECT_EQ(network.AccountID(), "B");
  EXPECT_EQ(net.TransactionEngine().Identity().AuthToken, "sesame");
  EXPECT_EQ(log.find("sesame"), log.npos) << "who reads the log cannot play for the player";

  server.Refuse();
  server.Cut();
  Send("A");
  EXPECT_EQ(Said(), "no line A UNKNOWN null ");
}

TEST_F(GatewayTest, AFailedLoginSaysSo) {
  const auto login = [this] {
    network.Login([this](NimbralHTTPCode code, const std::string& error, const Json::Value&) {
      said += TextOf(code) + (error.empty() ? " in " : " out ");
    });
  };
  network.AddGenericErrorCallback([this](NimbralHTTPCode, const std::string&) { said += "error "; });
  network.AddAccountIdChangeCallback([this] { said += "changed "; });
  login();
  Answer(R"({"code": 500})");
  EXPECT_EQ(Said(), "INTERNAL_SERVER_ERROR out error ");
  login();
  EXPECT_EQ(Answer(R"({"code": 200, "account_id": "one", "token": "sesame"})")["UUID"].View(), "this device");
  EXPECT_EQ(Said(), "OK in ");
  login();
  EXPECT_EQ(std::exchange(said, ""), "OK in ") << "logged in already";

  network.SetAccountID("");
  login();
  Answer(R"({"code": 200, "account_id": "two", "token": "sesame"})");
  EXPECT_EQ(Said(), "OK in changed ");
  EXPECT_EQ(log.find("sesame"), log.npos);
  EXPECT_EQ(log.find("this device"), log.npos);
}

TEST_F(GatewayTest, SignsInWithThePlatform) {
  SignIn();
  Json::Value body = Answer(account);
  EXPECT_EQ(body["type"].View(), "googlePlay");
  EXPECT_EQ(body["socialId"].Text(), GamesPlatform::UserId());
  EXPECT_EQ(Said(), "yes OK ");
  EXPECT_EQ(network.Social().SocialPlatformUsername(), GamesPlatform::UserName());
  SignIn();
  EXPECT_EQ(Said(), "yes OK ") << "the same user again, without a request";

  // After a refusal the player is asked, and the game goes on without signing in.
  network.SetAccountID("");
  GamesPlatform::SignOut();
  GamesPlatform::SetAccepting(false);
  network.Social().SetLoginFailureCallback([this](const Action<bool>& retry) {
    said += "retry? ";
    retry(false);
  });
  SignIn();
  EXPECT_EQ(Answer(account)["type"].View(), "anonymous");
  EXPECT_EQ(Said(), "retry? no OK ");
  EXPECT_TRUE(SocialAuth::HasUserDecidedToDeclineSocialAuth());

  // A player who has declined is not asked again.
  network.SetAccountID("");
  SignIn();
  EXPECT_EQ(Answer(account)["type"].View(), "anonymous");
  EXPECT_EQ(Said(), "no OK ");
  EXPECT_EQ(log.find("sesame"), log.npos);
  EXPECT_EQ(log.find(Device::Identifier()), log.npos) << "the id of the platform's user logs in, too";
}

TEST_F(GatewayTest, TheServerMayRefuseThePlatformsUser) {
  network.AddSimultaneousAccountAccessCallback([this](const Json::Value&) { said += "elsewhere "; });
  network.AddMultiDeviceAccountConflictCallback([this](const Json::Value&) { said += "conflict "; });
  const std::pair<const char*, const char*> cases[] = {{R"({"code": 403})", "no FORBIDDEN "},
                                                       {R"({"code": 401})", "elsewhere "}};
  for (const auto& [reply, heard] : cases) {
    SignIn();
    Answer(reply);
    EXPECT_EQ(Said(), heard);
  }
  SignIn();
  Answer(R"({"code": 412, "message": {"data": {"account_B_id": "B", "account_B_token": "sesame"}}})");
  EXPECT_EQ(Answer(R"({"result": []})")["action"].View(), "GetConflictInfo");
  EXPECT_EQ(Said(), "conflict no PRECONDITION_FAILED ");
  EXPECT_EQ(network.AccountID(), "B");
  EXPECT_EQ(log.find("sesame"), log.npos);
}

TEST_F(GatewayTest, ASignInThatTakesLongIsCountedAndSaysSoOnce) {
  GamesPlatform::SetAccepting(false);
  Action<bool> retry;
  network.Social().SetLoginFailureCallback([&](const Action<bool>& answer) { retry = answer; });
  network.Social().socialAuthTrackingCallbacks.Add(
      [this](int32_t seconds) { said += std::to_string(seconds) + " "; });
  network.Social().socialAuthTimeoutCallback = [this] { said += "long "; };
  network.Social().socialAuthContinuedCallback = [this] { said += "over "; };
  SignIn();
  for (int i = 0; i < 7; ++i) Frame(5.1f);
  EXPECT_EQ(std::exchange(said, ""), "5 10 15 20 25 30 long 35 ");

  GamesPlatform::SetAccepting(true);
  retry(true);
  Answer(account);
  Frame(6);
  EXPECT_EQ(Said(), "over yes OK ");
  network.Social().socialAuthContinuedCallback = nullptr;

  network.Social().SignOutOfSocialAuth();
  EXPECT_TRUE(SocialAuth::HasUserDecidedToDeclineSocialAuth());
  EXPECT_TRUE(app.AppNeedsRestart());
}

TEST_F(GatewayTest, ALateYesOfThePlatformIsAnotherAccount) {
  GamesPlatform::SetAccepting(false);
  SignIn();
  Answer(account);
  EXPECT_EQ(Said(), "no OK ");

  GamesPlatform::SetAccepting(true);
  SocialAuth::SetHasUserDecidedToDeclineSocialAuth(false);
  network.AddAccountIdChangeCallback([this] { said += "changed "; });
  SignIn();
  EXPECT_TRUE(Until([this] { return said == "no OK changed "; })) << said;
}

TEST_F(GatewayTest, AnswersItselfWhenOffline) {
  network.SetOfflineMode(true);
  network.SetFailConnectionPercent(250);
  Send("A", true);
  EXPECT_EQ(std::exchange(said, ""), "waiting1 waiting0 A INTERNAL_SERVER_ERROR  ");
  network.SetSlowConnectionMs(20000);
  Send("A");
  Frame(30);
  EXPECT_EQ(said, "");
  Frame(11);
  EXPECT_EQ(std::exchange(said, ""), "A CONNECTION_TIMEOUT  ");
  network.SetFailConnectionPercent(0);
  Send("B");
  Frame(10);
  EXPECT_EQ(said, "");
  Frame(11);
  EXPECT_EQ(std::exchange(said, ""), "B ");
}

}  // namespace
