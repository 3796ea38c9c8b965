#include "game/net/session/ChatChannelManager.h"
#include "game/net/session/NimbralChatService.h"
#include "json/Parser.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ServerProcess.h"

namespace {

// Tests the chat with the same calls and messages as the game uses.
class ServerChat : public IChatServiceProvider {
 public:
  explicit ServerChat(NetworkManager& network) : _network(network) {}
  void Subscribe(const std::string& channel, Reply ok, Reply no) override {
    Do("Subscribe", Json::Value::Object({{"channelId", channel}}), ok, no);
  }
  void Unsubscribe(const std::string& channel, Reply ok, Reply no) override {
    Do("Unsubscribe", Json::Value::Object({{"channelId", channel}}), ok, no);
  }
  void Send(const std::string& channel, const std::string& msg, const std::string& language, int64_t last,
            Reply ok, Reply no) override {
    Do("Send",
       Json::Value::Object(
           {{"channelId", channel}, {"message", msg}, {"language", language}, {"lastSeenIndex", last}}),
       ok, no);
  }
  void Poll(const std::string& channel, int64_t last, int32_t most, Reply ok, Reply no) override {
    Do("Poll", Json::Value::Object({{"channelId", channel}, {"lastSeenIndex", last}, {"numToReturn", most}}),
       ok, no);
  }
  void PollWithRanks(const std::string& channel, int64_t last, int32_t most, Reply ok, Reply no) override {
    Poll(channel, last, most, ok, no);
  }
  void List(Reply ok, Reply no) override { Do("List", {}, ok, no); }
  void Subscriptions(Reply ok, Reply no) override { Do("Subscriptions", {}, ok, no); }
  void RequestRealtime(const std::string& channel, Reply ok, Reply no) override {
    Do("RequestRealtime", Json::Value::Object({{"channelId", channel}}), ok, no);
  }

 private:
  void Do(const std::string& action, const Json::Value& body, Reply ok, Reply no) {
    _network.SendTransaction(
        "ChatController", action, body,
        [ok](NimbralHTTPCode, const std::string&, const Json::Value& reply) { ok(reply["result"]); },
        [no](NimbralHTTPCode, const std::string& error) { no(error); }, false);
  }
  NetworkManager& _network;
};

class ChatTest : public SessionTest, public IChatChannelListener {
 protected:
  bool ListenerExists() const override { return true; }
  void OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t start, int32_t count) override {
    heard += std::to_string(start) + "+" + std::to_string(count) + ":";
    for (const ChatMessage& message : messages) heard += message.message;
    heard += " ";
  }
  std::string heard;
};

TEST_F(ChatTest, MessagesComeOnceAndInOrder) {
  ChatChannel channel("room", &net);
  channel.AddListener(this);
  const auto page = [](std::initializer_list<int64_t> indexes) {
    const Json::Value messages = Json::Value::Array();
    for (const int64_t index : indexes)
      messages.Append(Json::Value::Object({{"index", index}, {"msg", std::to_string(index % 10)}}));
    return messages;
  };
  channel.AddNewChatMessages(page({3, 1, 2, 1}));
  channel.AddNewChatMessages(page({3, 2}));
  constexpr int64_t beyond32Bits = (int64_t{1} << 32) + 1;  // a multiple of ten, plus 7
  channel.AddNewChatMessages(page({beyond32Bits}));
  channel.AddNewChatMessage("{\"index\": 4, \"msg\": \"4\"}");
  EXPECT_EQ(heard, "0+3:123 3+1:1237 3+1:12347 ") << "a single one is announced where it stands";
  EXPECT_EQ(channel.LastSeenIndex(), beyond32Bits);
}

TEST_F(ChatTest, TheChatServiceIsAskedByPath) {
  BadServer server;
  UseServicesAt(net, server.Port());
  NimbralChatService service(network);
  ChatChannelManager chat;
  chat.Setup(net, service);
  std::string said;
  const auto last = [&](int64_t index) { said = "last " + std::to_string(index); };
  const auto failed = [&](const Json::Value& error) { said = "failed " + Json::Writer::Write(error, false); };
  // Returns the request that was sent, and what its caller was told.
  const auto answer = [&](std::string_view reply) {
    std::optional<std::string> request;
    Until([&] { return (request = server.TakeRequest()).has_value(); });
    server.Reply(reply);
    Until([&] { return !said.empty(); });
    const std::string text = request.value_or("");
    return text.substr(5, text.find(" HTTP") - 5) + text.substr(text.find("\r\n\r\n") + 4) + " " +
           std::exchange(said, "");
  };

  chat.Poll("room", 5000000000, 10, last, failed);
  EXPECT_EQ(answer(R"({"messages": [{"index": 5000000001}]})"),
            R"(/poll{"channel":"room","lastSeenIndex":5000000000} last 5000000001)");
  EXPECT_FALSE(chat.TryGetChannel("room")) << "a poll opens nothing";

  chat.OpenChat(
      "room", this, [&](const std::string&, int64_t index) { last(index); }, failed);
  EXPECT_EQ(
      answer(R"({"TickerRefreshTime": 120, "Result": {"messages": ["{\"index\": 1, \"msg\": \"a\"}"]}})"),
      R"(/subscribe{"channel":"room"} last 1)");
  EXPECT_EQ(chat.TickerRefreshTime(), 120);
  EXPECT_EQ(chat.ChatRoomRefreshTime(), 50);
  chat.FillChatChannelBuffer("room");

  chat.Send("room", "a\\b", "English", 1, last, failed);
  EXPECT_EQ(
      answer(
          R"({"messages": [{"index": 4, "msg": "d"}, {"index": 2, "msg": "b"}, {"index": 3, "msg": "c"}]})"),
      R"(/send{"channel":"room","msg":"a\\b","language":"English"} last 4)");
  chat.Poll("room", 4, 10, last, failed);
  EXPECT_TRUE(answer(R"({"error": "no", "messages": [{"index": 9}]})").ends_with(R"([{"index":9}]})"));
  chat.Poll("room", 4, 10, last, failed);
  EXPECT_TRUE(answer(R"({"code": 500})").ends_with(R"( failed "{\"code\":500}")"));
  EXPECT_EQ(heard, "0+1:a 1+3:abcd ");
  chat.Teardown();
}

TEST_F(ChatTest, PlayersTalkThroughTheServer) {
  ServerProcess server;
  Routine discovery = InfoService::GetEnvironmentConfiguration({}, server.Url(), {}, true, true, nullptr);
  Until([&] { return !discovery.Step(); });
  net.SetupServerEnvironment(InfoService::gameServerEnvName);
  network.Login({});

  ServerChat service(network);
  ChatChannelManager chat;
  chat.Setup(net, service);
  chat.OpenChat("Global", this, {}, {});
  ASSERT_TRUE(Until([&] { return static_cast<bool>(chat.TryGetChannel("Global")); }));
  EXPECT_EQ(chat.ChatRoomRefreshTime(), 5);

  std::string room;
  chat.RequestRealtime("Global", {}, {});  // the second request replaces the first
  chat.RequestRealtime("Global", [&](const std::string&, const std::string& id) { room = id; }, {});
  std::vector<NimbralWebSocketStat> sockets;
  ASSERT_TRUE(Until([&] {
    sockets = net.SocketEngine().GetWebSocketStats();
    return !room.empty() && sockets.size() == 1 && sockets[0].state == NimbralWebSocketState::Open;
  }));
  // A message from somebody else reaches the channel without polling.
  service.Send("Global", "Hi", "English", 0, {}, {});
  EXPECT_TRUE(Until([&] { return heard == "0+1:Hi "; })) << heard;
  int64_t last = 0;
  chat.Send("Global", "!", "English", 1, [&](int64_t index) { last = index; }, {});
  EXPECT_TRUE(Until([&] { return last == 2; }));
  EXPECT_EQ(heard, "0+1:Hi 1+1:Hi! ");

  std::string left;
  chat.Unsubscribe("Global", [&](const std::string& id) { left = id; }, {});
  EXPECT_TRUE(Until([&] { return left == "Global"; }));
  EXPECT_EQ(net.SocketEngine().ActiveWebSockets(), 0);
  chat.Teardown();
}

}  // namespace
