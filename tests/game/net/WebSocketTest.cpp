#include <csignal>

#include "engine/base/Crypto.h"
#include "json/Base64.h"
#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"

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
  NimbralWebSocketHandle ConnectTo(BadServer& server) {
    const NimbralWebSocketHandle socket = net.SocketEngine().AcquireWebSocket(NimbralSocketAddressType::IPv4);
    socket->Connect("127.0.0.1", server.Port());
    socket->Send("too early");
    std::optional<std::string> request;
    EXPECT_TRUE(Until([&] { return (request = server.TakeRequest()).has_value(); }));
    EXPECT_TRUE(request.value_or("").starts_with("GET / HTTP/1.1\r\n"));
    return socket;
  }
  static std::string Welcome(const NimbralWebSocket& socket,
                             const std::string& name = "Sec-WebSocket-Accept") {
    const std::string proof = Crypto::Sha1(socket.WebSocketKey() + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11");
    return "HTTP/1.1 101 Switching Protocols\r\n" + name + ": " + Json::ToBase64(proof) + "\r\n\r\n";
  }
  // Returns the next frame that the client has sent: its kind and its data.
  std::string Sent(BadServer& server) {
    std::optional<NimbralWebSocketFrame> frame;
    Until([&] {
      _sent += server.TakeBytes();
      std::string_view rest = _sent;
      frame = NimbralWebSocketFrame::CreateFromResponseData(rest);
      _sent = std::string(rest);
      return frame.has_value();
    });
    return frame && frame->maskKey.size() == 4 ? std::string(Json::NameOf(frame->opCode)) + " " + frame->data
                                               : "";
  }

  using Event = NimbralWebSocketEventType;
  std::vector<std::pair<Event, std::string>> heard;

 private:
  std::string _sent;
};

// A server from another library, in its own process.
class ForeignServer {
 public:
  ForeignServer() {
    _output = popen("echo $$; exec /usr/bin/python3 tests/game/net/websocket_server.py", "r");
    if (fscanf(_output, "%d", &_process) != 1 || NextLine().empty())
      throw std::runtime_error("no web-socket server");
    port = std::stoi(NextLine());
  }
  ~ForeignServer() {
    kill(_process, SIGTERM);
    pclose(_output);
  }
  std::string NextLine() {
    char line[100];
    return fgets(line, sizeof line, _output) ? line : "";
  }
  int port = 0;

 private:
  FILE* _output;
  int _process = 0;
};

TEST_F(WebSocketTest, SpeaksWithAForeignServer) {
  ForeignServer server;
  const Ref<NimbralWebSocket> socket = net.SocketEngine().AcquireWebSocket(NimbralSocketAddressType::IPv4);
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
  for (const int size : {125, 126, 65535, 65536}) {
    socket->SendBinary(std::string(size - 1, 'x') + "y");
    EXPECT_TRUE(Hears(Event::Binary, "y" + std::string(size - 1, 'x'))) << size;
  }
  socket->Send("many");
  for (int i = 0; i < 100; ++i) EXPECT_TRUE(Hears(Event::Text, std::to_string(i)));
  socket->Send("close");
  EXPECT_TRUE(Hears(Event::Closed));
  EXPECT_EQ(socket->State(), NimbralWebSocketState::Closed);

  // Connects again. This time, the client closes the connection.
  heard.clear();
  socket->Connect("127.0.0.1", server.port);
  ASSERT_TRUE(Hears(Event::Open));
  socket->Close(NimbralWebSocketCloseStatus::Away, "supper");
  EXPECT_TRUE(Hears(Event::Closed));
  EXPECT_EQ(server.NextLine(), "closed 1000 \n") << "its closing was answered";
  EXPECT_EQ(server.NextLine(), "closed 1001 supper\n");

  net.SocketEngine().ReleaseWebSocket(socket);
  EXPECT_FALSE(socket);
}

TEST_F(WebSocketTest, FramesMayComeInAnyPieces) {
  using namespace std::string_literals;
  const std::string frames =
      "\x01\x02"
      "ab"
      "\x89\x01"
      "?"
      "\x00\x02"s
      "cd"  // a ping between fragments
      "\xC1\x01"
      "!"  // belongs to an extension, so it is ignored
      "\x80\x01"
      "e"
      "\x81\x02"
      "a\xFF"
      "\x82\x00"s
      "\x8A\x01"
      "p"
      "\x81\x7E\x03\xFC" +
      std::string(1020, 'x');
  for (const size_t piece : {size_t{1}, size_t{7}, size_t{100000}}) {
    BadServer server;
    const NimbralWebSocketHandle socket = ConnectTo(server);
    heard.clear();
    const std::string bytes = Welcome(*socket) + frames;
    for (size_t at = 0; at < bytes.size(); at += piece) {
      server.Send(bytes.substr(at, piece));
      while (socket->BytesReceived() < static_cast<int64_t>(std::min(at + piece, bytes.size())))
        net.Update(0);
    }
    std::vector<std::pair<Event, std::string>> expected = {{Event::Open, ""},
                                                           {Event::Text, "abcde"},
                                                           {Event::Text, "a\uFFFD"},
                                                           {Event::Binary, ""},
                                                           {Event::Text, std::string(1020, 'x')}};
    EXPECT_TRUE(std::ranges::is_permutation(heard, expected)) << piece;
    EXPECT_EQ(Sent(server), "Pong ?");
    EXPECT_EQ(Sent(server), "Ping p");

    server.Send("\x83\x00"s);
    EXPECT_EQ(Sent(server), "ConnectionClose \x03\xEB") << "a kind of frame that does not exist";
    server.Cut();
    EXPECT_TRUE(Hears(Event::Closed));
  }
}

TEST_F(WebSocketTest, ABadServerEndsClosed) {
  const std::function<std::string(const NimbralWebSocket&)> answers[] = {
      [](const NimbralWebSocket&) { return "HTTP/1.1 101 Yes\r\nSec-WebSocket-Accept: wrong\r\n\r\n"; },
      [](const NimbralWebSocket& socket) { return Welcome(socket, "sec-websocket-accept"); },
      [](const NimbralWebSocket&) { return std::string(20000, 'x'); },
      // A negative length, and one that is small only in its lower 32 bits.
      [](const NimbralWebSocket& socket) { return Welcome(socket) + "\x81\x7f" + std::string(8, '\xff'); },
      [](const NimbralWebSocket& socket) {
        return Welcome(socket) + std::string("\x81\x7f\0\0\0\1\0\0\0\1x", 11);
      },
  };
  for (const auto& answer : answers) {
    BadServer server;
    const NimbralWebSocketHandle socket = ConnectTo(server);
    server.Send(answer(*socket));
    EXPECT_TRUE(Hears(Event::Closed));
    EXPECT_EQ(std::ranges::count(heard, Event::Text, &std::pair<Event, std::string>::first), 0);
    heard.clear();
    server.Refuse();
    socket->Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Hears(Event::Closed));
    EXPECT_EQ(heard.size(), 1u) << "a failed connect was never connected";
    heard.clear();
  }
}

TEST_F(WebSocketTest, AMalformedControlFrameIsNotEchoed) {
  using namespace std::string_literals;
  for (const std::string& frame : {"\x89\x7E\x00\x7E"s + std::string(126, 'x'), "\x88\x01x"s, "\x09\x00"s}) {
    BadServer server;
    const NimbralWebSocketHandle socket = ConnectTo(server);
    server.Send(Welcome(*socket) + frame);
    EXPECT_EQ(Sent(server), "ConnectionClose \x03\xEA");
    EXPECT_EQ(socket->State(), NimbralWebSocketState::Closed);
  }
}

TEST_F(WebSocketTest, AServerThatPingsAndNeverReadsIsLeft) {
  BadServer server;
  const NimbralWebSocketHandle socket = ConnectTo(server);
  server.Send(Welcome(*socket));
  ASSERT_TRUE(Hears(Event::Open));
  std::string pings;
  for (int i = 0; i < 100; ++i) pings += "\x89\x7D" + std::string(125, '?');
  for (int round = 0; round < 5000 && socket->State() == NimbralWebSocketState::Open; ++round) {
    server.Send(pings);
    net.Update(0);
  }
  EXPECT_EQ(socket->State(), NimbralWebSocketState::Closed);
}

TEST_F(WebSocketTest, TheEndOfTheClientSaysGoodbye) {
  BadServer server;
  const NimbralWebSocketHandle socket = ConnectTo(server);
  server.Send(Welcome(*socket));
  ASSERT_TRUE(Hears(Event::Open));
  net.SocketEngine().Teardown();
  EXPECT_FALSE(socket);
  EXPECT_EQ(Sent(server), "ConnectionClose ");
}

TEST_F(WebSocketTest, APlainSocketCarriesBytesBothWays) {
  BadServer server;
  std::string said;
  NimbralSocketHandle socket;
  const auto connect = [&] {
    socket = net.SocketEngine().AcquireSocket(NimbralSocketAddressType::IPv4, NimbralSocketProtocolType::TCP,
                                              {"", "127.0.0.1", server.Port(), ""},
                                              [&] { said = Json::NameOf(socket->State()); });
    Until([&] { return !said.empty(); });
    return std::exchange(said, "");
  };
  EXPECT_EQ(connect(), "Connected");
  socket->Write("a");
  socket->Send("b");
  socket->Write("c");
  EXPECT_TRUE(Until([&] { return (said += server.TakeBytes()) == "abc"; })) << said;

  socket->Receive();
  server.Send(std::string(1019, 'x') + "hello");
  ASSERT_TRUE(Until([&] { return socket->BytesReceived() == 1024; }));
  EXPECT_EQ(socket->Read(1019).size(), 1019u);
  EXPECT_EQ(socket->Read(20), "hello");
  EXPECT_FALSE(socket->HasData());

  socket->Write("!");
  socket->Disconnect([&] { net.SocketEngine().ReleaseSocket(socket); });
  EXPECT_TRUE(Until([&] { return (said += server.TakeBytes()) == "abc!" && !socket; })) << said;

  said = "";
  server.Refuse();
  EXPECT_EQ(connect(), "Closed");
}

}  // namespace
