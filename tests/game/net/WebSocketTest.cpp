#include <csignal>

#include "engine/base/Crypto.h"
#include "game/net/session/ChatChannelManager.h"
#include "json/Base64.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ServerProcess.h"

namespace {

class WebSocketTest : public ClientTest, public INimbralWebSocketEventListener {
 protected:
  WebSocketTest() { net.SocketEngine().AddWebSocketEventListener(this); }
  void HandleWebSocketEvent(const NimbralWebSocketEvent& event) override {
    heard.emplace_back(event.type, event.data);
  }
  bool Hears(NimbralWebSocketEventType type, const std::string& data = "") {
    return Until([&] { return std::ranges::count(heard, std::pair(type, data)) == 1; });
  }
  using Event = NimbralWebSocketEventType;
  std::vector<std::pair<Event, std::string>> heard;
};

// Somebody else's server, as a process of its own.
class ForeignServer {
 public:
  ForeignServer() {
    _output = popen("exec /usr/bin/python3 tests/game/net/websocket_server.py & echo $!; wait", "r");
    if (fscanf(_output, "%d %d", &_process, &port) != 2) throw std::runtime_error("no web-socket server");
  }
  ~ForeignServer() {
    kill(_process, SIGTERM);
    pclose(_output);
  }
  int port = 0;

 private:
  FILE* _output;
  int _process = 0;
};

TEST_F(WebSocketTest, SpeaksWithAForeignServer) {
  ForeignServer server;
  const Ref<NimbralWebSocket> socket = net.SocketEngine().AcquireWebSocket(Socket::Family::Ipv4);
  socket->Connect({"ws", "127.0.0.1", server.port, "room"});
  ASSERT_TRUE(Hears(Event::Connected));
  ASSERT_TRUE(Hears(Event::Open));

  socket->Send("h\u00E9");
  EXPECT_TRUE(Hears(Event::Text, "/room h\u00E9"));
  socket->SendBinary(std::string_view("a\0b", 3));
  EXPECT_TRUE(Hears(Event::Binary, std::string("b\0a", 3)));
  socket->Send("fragments");
  EXPECT_TRUE(Hears(Event::Text, "abcde"));
  socket->Send("ping");
  EXPECT_TRUE(Hears(Event::Text, "pong came"));
  for (const int size : {0, 125, 126, 1022, 1024, 65535, 65536, 3000000}) {
    socket->Send("large " + std::to_string(size));
    EXPECT_TRUE(Hears(Event::Text, std::string(size, 'x'))) << size;
  }
  socket->Send("many");
  for (int i = 0; i < 100; ++i) EXPECT_TRUE(Hears(Event::Text, std::to_string(i)));
  socket->Send("close");
  EXPECT_TRUE(Hears(Event::Closed));
  EXPECT_EQ(socket->State(), NimbralWebSocketState::Closed);

  net.SocketEngine().ReleaseWebSocket(socket);
  EXPECT_FALSE(socket);
}

TEST_F(WebSocketTest, ABadServerEndsClosed) {
  const char upgrade[] = "HTTP/1.1 101 Switching Protocols\r\nSec-WebSocket-Accept: ";
  const std::function<void(BadServer&, const NimbralWebSocket&)> behaviours[] = {
      [](BadServer& server, const NimbralWebSocket&) { server.Cut(); },
      [&](BadServer& server, const NimbralWebSocket&) {
        server.Send(std::string(upgrade) + "wrong\r\n\r\n");
      },
      [&](BadServer& server, const NimbralWebSocket& socket) {  // a frame of 2^63 bytes and more
        const std::string accept =
            Json::ToBase64(Crypto::Sha1(socket.WebSocketKey() + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"));
        server.Send(upgrade + accept + "\r\n\r\n\x81\x7f\xff\xff\xff\xff\xff\xff\xff\xff");
      },
  };
  for (const auto& behave : behaviours) {
    BadServer server;
    const Ref<NimbralWebSocket> socket = net.SocketEngine().AcquireWebSocket(Socket::Family::Ipv4);
    socket->Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Until([&] { return server.TakeRequest().has_value(); }));
    behave(server, *socket);
    EXPECT_TRUE(Hears(Event::Closed));
    heard.clear();
    server.Refuse();
    socket->Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Hears(Event::Closed));
    EXPECT_EQ(heard.size(), 1u) << "a failed connect was never connected";
    heard.clear();
  }
}

// Chat as the game speaks it with its server.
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
  constexpr int64_t beyond32Bits = (int64_t{1} << 32) + 1;  // a multiple of ten and 7
  channel.AddNewChatMessages(page({beyond32Bits}));
  channel.AddNewChatMessage("{\"index\": 4, \"msg\": \"4\"}");
  EXPECT_EQ(heard, "0+3:123 3+1:1237 4+1:12347 ");
  EXPECT_EQ(channel.LastSeenIndex(), beyond32Bits);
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
  chat.RequestRealtime("Global", [&](const std::string&, const std::string& id) { room = id; }, {});
  std::vector<NimbralWebSocketStat> sockets;
  ASSERT_TRUE(Until([&] {
    sockets = net.SocketEngine().GetWebSocketStats();
    return !sockets.empty() && sockets[0].state == NimbralWebSocketState::Open;
  }));
  // Somebody's message reaches the channel without a poll.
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
