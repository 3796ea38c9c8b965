#include "game/analytics/AvroRequest.h"
#include "tests/server/ServerFixture.h"

using namespace std::string_literals;

namespace {

class EventServiceTest : public ServerTest {
 protected:
  EventServiceTest() : ServerTest("new", ServerProcess::Content::Whole) {}

  // A heartbeat has ten texts and two numbers. `firstText` includes its length.
  std::string Heartbeat(const std::string& firstText, char time = 0) const {
    const int64_t fingerprint = settings["schemas"][0]["fingerprint"].AsLong();
    return AvroRequest::Part(fingerprint,
                             firstText + std::string(9, '\0') + static_cast<char>(time * 2) + '\0');
  }
  Json::Value Send(const std::string& body, const std::string& ticket = "") {
    return Post("/brimmel/v1/event?uid=u&platform=android", body,
                {{"x-swarm-ticket", ticket.empty() ? settings["ticket"].Text() : ticket},
                 {"Content-Type", "multipart/mixed;boundary=abcdefg"}});
  }

  const std::string end = "\r\n--abcdefg--\r\n";
  const Json::Value settings =
      Json::Parser::ParseFile(std::filesystem::read_symlink("/proc/self/exe").parent_path() /
                              "package/Data/server/EventService.json");
};

TEST_F(EventServiceTest, ABatchIsKeptWholeOrNotAtAll) {
  const std::string good = Heartbeat("\x1e" + end);  // a text that looks like the end
  const std::string bad[] = {"",
                             good,
                             good.substr(0, good.size() - 1),
                             good + AvroRequest::Part(1, "") + end,
                             good + Heartbeat("\x01") + end,                              // a length of -1
                             good + Heartbeat("\xfe\xff\xff\xff\xff\xff\xff\x7f") + end,  // far too long
                             good + Heartbeat(std::string(20, '\xff')) + end};
  for (const std::string& body : bad) {
    const Json::Value receipt = Send(body);
    EXPECT_EQ(Write(receipt["NoErrors"]) + Write(receipt["EventsQueued"]), "false0") << body;
  }
  EXPECT_EQ(Send(good + end, "another")["code"].AsInt(), 401);
  EXPECT_TRUE(server.Events().empty());

  EXPECT_EQ(Send(good + good + end)["EventsQueued"].AsInt(), 2);
  EXPECT_EQ(server.Events().at(1)["event_name"].Text(), end);
}

TEST_F(EventServiceTest, OnlyTheLatestAreKept) {
  for (char batch = 0; batch <= 10; ++batch) {
    std::string body;
    for (int i = 0; i < 1000; ++i) body += Heartbeat("\0"s, batch);
    EXPECT_TRUE(Send(body + end)["NoErrors"].AsBoolean());
  }
  const std::vector<Json::Value> events = server.Events();
  EXPECT_EQ(events.size(), 10000u);
  EXPECT_EQ(events.front()["event_time_abs"].AsInt(), 1);
}

}  // namespace
