#include "game/analytics/AvroWrapper.h"

#include "engine/web/WebRequest.h"
#include "game/analytics/TollanAnalyticsTracker.h"
#include "tests/engine/Fixtures.h"
#include "tests/game/net/BadServer.h"

using namespace std::string_literals;

namespace {

using Json::Value;

const std::string ftueSchema = R"({"name": "ftue", "type": "record", "fields": [
    {"name": "event_name", "type": "string"}, {"name": "ftue_step", "type": "string"},
    {"name": "event_time_abs", "type": "long"}]})";

Value Step(const Value& step = "FirstViewOfSkills") {
  return Value::Object({{"event_name", "ftue"}, {"ftue_step", step}});
}

std::string Receipt(int found, int queued, const char* noErrors = "true") {
  return R"({"NoErrors": )"s + noErrors + R"(, "Errors": [], "EventsInRequest": )" + std::to_string(found) +
         R"(, "EventsQueued": )" + std::to_string(queued) + "}";
}

int PartsOf(const std::string& request) {
  int parts = 0;
  for (size_t at = 0; (at = request.find("--abcdefg\r\n\r\n", at)) != request.npos; ++at) ++parts;
  return parts;
}

class AvroWrapperTest : public WorldTest {
 protected:
  AvroWrapperTest() {
    Log::Listen({this, &AvroWrapperTest::Note});
    client.TollanAnalyticsURL = "http://127.0.0.1:" + std::to_string(service.Port()) + "/";
    client.Ticket = "letmein";
    client.ParseFingerprintFile(R"([{"fingerprint": -3094598383737852878, "schema": )" + ftueSchema + R"(},
        {"fingerprint": -3094598383737852877, "schema": {"name": "off", "type": "record", "fields": []}},
        {"fingerprint": 1, "schema": {"name": "heartbeat", "type": "nothing"}}])");
  }
  ~AvroWrapperTest() override {
    Log::Unlisten({this, &AvroWrapperTest::Note});
    Clock::SetUtcMilliseconds(std::nullopt);
    EXPECT_EQ(problems, std::vector<std::string>());
  }

  // Waits until the current request has arrived, and returns it; "" if there is none. No game time passes.
  std::string Request() {
    while (WebRequest::AnyUnderWay()) {
      if (const std::optional<std::string> request = service.TakeRequest()) return *request;
      WebRequest::Await(0.001f);
      World::Frame(0);
    }
    return "";
  }
  std::string BatchOf(int events) {
    for (int i = 0; i < events; ++i) client.QueueAnalyticsEvent(Step());
    Frames(2, 0);
    Frames(1, 15);
    return Request();
  }
  // Runs frames until the game has read the answer.
  void Answer(const std::string& status, const std::string& body = "") {
    status.empty() ? service.Cut() : service.Reply(body, status, "Connection: close\r\n");
    while (WebRequest::AnyUnderWay()) {
      WebRequest::Await(0.001f);
      World::Frame(0);
    }
    Frames(1, 0);
  }
  bool Said(const std::string& text) { return std::exchange(log, "").find(text) != log.npos; }

  BadServer service;
  AvroWrapper& client = Object::Create("Analytics")->Add<AvroWrapper>();
  std::string log;

 private:
  void Note(const std::string& text, const std::string&, LogKind) { log += text + "\n"; }
};

TEST_F(AvroWrapperTest, ABatchLeavesAfterFifteenSecondsAsTheServiceReadsIt) {
  client.QueueAnalyticsEvent(Step());
  Clock::SetUtcMilliseconds(1700000000000);  // the event gets the time at which it is encoded
  Frames(2, 7.45f);
  EXPECT_EQ(Request(), "");
  Frames(1, 0.125f);
  const std::string request = Request();
  EXPECT_FALSE(WebRequest::AnyAwaited()) << "a slow service would hold up a game without a window";
  EXPECT_TRUE(request.starts_with("POST /brimmel/v1/event?uid=unknown&platform=android ")) << request;
  EXPECT_NE(request.find("Accept: application/json\r\nx-swarm-ticket: letmein\r\n"
                         "Content-Type: multipart/mixed;boundary=abcdefg\r\n"),
            request.npos);
  EXPECT_EQ(request.substr(request.find("\r\n\r\n") + 4),
            "\r\n--abcdefg\r\n\r\n\xd5\x0d\xc7\x2a\x76\xce\xac\x32\x08"
            "ftue\x22"
            "FirstViewOfSkills\x80\xa0\xab\xfe\xf9\x62\r\n--abcdefg--\r\n");
  EXPECT_EQ(AvroRequest::Part(1, "").substr(15), "\0\0\0\0\0\0\0\1"s);
}

TEST_F(AvroWrapperTest, AnEventThatDoesNotFitIsDroppedWithAWarning) {
  const std::pair<Value, std::string> cases[] = {
      {Value::Object({{"event_name", "off"}}), "Schema fingerprint mismatch!"},
      {Value::Object({{"event_name", "other"}}), "Exception occurred: "},
      {Step(7), "ftue_step is no string"},
      {Step(Value::Array({1})), "missing field type for: ftue_step"},
      {Step({}), "Event data doesn't match schema definition!  Event - ftueField - ftue_step"},
      {Value::Object(), "TollanAnalytics blob not setup properly for this event."}};
  for (const auto& [event, warning] : cases) {
    TollanAnalyticsTracker().TrackCustomEvent(event);
    Frames(2, 0);
    EXPECT_TRUE(Said(warning)) << warning;
  }
  EXPECT_EQ(BatchOf(0), "");
}

TEST_F(AvroWrapperTest, OnlyEncodedEventsCountAgainstTheLimit) {
  EXPECT_EQ(PartsOf(BatchOf(30)), 30);
  const auto fillUp = [&] {
    int taken = 0;
    for (; taken < 99 && client.QueueAnalyticsEvent(Step()) == AvroWrapper::kSuccess; ++taken) Frames(2, 0);
    return taken;
  };
  EXPECT_EQ(fillUp(), 15);
  EXPECT_TRUE(Said("Max Queue reached!  Schema is getting ignored for {"));
  Answer("503 Busy");
  Frames(1, 0);
  EXPECT_EQ(PartsOf(Request()), 30);
  EXPECT_EQ(fillUp(), 5);

  // Nothing else is sent while a request is waiting. Once it is answered, the rest follows at once.
  Frames(1, 20);
  Answer("200 OK", Receipt(30, 30));
  EXPECT_EQ(PartsOf(Request()), 20);
}

TEST_F(AvroWrapperTest, ABatchIsSentAgainUntilTheServiceTakesIt) {
  const std::string first = BatchOf(2);
  int resent = 0;
  for (const char* status : {"", "401 No", "403 No", "408 Late", "500 Oh"}) {
    Answer(status);
    Frames(1, 1.5f * static_cast<float>(resent++));
    EXPECT_EQ(Request(), first) << status;
  }
  Answer("200 OK", Receipt(2, 2));
  EXPECT_TRUE(Said("Avro request succeeded!"));
  EXPECT_EQ(BatchOf(0), "");
}

TEST_F(AvroWrapperTest, AnyOtherReplyCostsTheBatch) {
  const std::string cases[][3] = {
      {"204 Nothing", "", "Unknown error!  Response Code: 204"},
      {"404 Where", "gone", "Request failed!  Response code: 404\nFailure Msg: gone"},
      {"200 OK", Receipt(5, 4), "Batch send failed! 5 events requested, only 4 queued!"},
      {"200 OK", Receipt(5, 5, "false"), "Error in sending the batch requests!"},
      {"200 OK", "<html>", "Batch send failed! "},
      {"200 OK", "[5]", "Batch send failed! "}};
  for (const auto& [status, body, warning] : cases) {
    EXPECT_EQ(PartsOf(BatchOf(5)), 5);
    Answer(status, body);
    EXPECT_TRUE(Said(warning)) << warning;
    Frames(1, 0);
    EXPECT_TRUE(Said("Batch failed to send!  Destroying...")) << warning;
  }
}

TEST_F(AvroWrapperTest, TheHeartbeatWaitsUntilItKnowsWhoPlays) {
  Frames(3, 60);
  EXPECT_EQ(log, "");
  client.SetIdentity(Value::Object({{"uuid", "u-1"}}));
  Frames(1, 60);
  Frames(1, 0);
  EXPECT_TRUE(Said("nothing"));  // about the heartbeat's schema, which is broken here
  EXPECT_TRUE(BatchOf(1).starts_with("POST /brimmel/v1/event?uid=u-1&"));
}

}  // namespace
