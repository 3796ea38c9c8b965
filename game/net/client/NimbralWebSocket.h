#pragma once

#include "game/net/client/NimbralSocket.h"
#include "game/net/client/NimbralWebSocketFrame.h"

JSON_ENUM(NimbralWebSocketState, None, Connecting, Connected, Open, Closing, Closed);
JSON_ENUM(NimbralWebSocketEventType, Connected, Open, Closed, Text, Binary);

struct NimbralWebSocketEvent {
  int64_t socketId;
  NimbralWebSocketEventType type;
  std::string data;  // for Text and Binary
};

// A web socket without TLS. The socket engine updates it and passes on its events.
class NimbralWebSocket : public Tracked {
 public:
  explicit NimbralWebSocket(NimbralSocketAddressType addressType);

  void Connect(const NimbralHost& host);
  void Connect(const std::string& host, int32_t port) { Connect({"ws", host, port, ""}); }
  void Update();

  // Send whole messages, as text or binary. Before the connection is open, they do nothing.
  void Send(std::string_view text);
  void SendBinary(std::string_view data);
  // The server then closes the connection.
  void Close(NimbralWebSocketCloseStatus code, std::string_view reason = "");
  void Disconnect();
  void Abandon();  // sends a goodbye and closes it forever; references become null

  bool HasEvents() const { return !_events.empty(); }
  NimbralWebSocketEvent NextEvent();  // newest first

  NimbralWebSocketState State() const { return _state; }
  bool IsConnected() const { return _socket.Now() == Socket::State::Connected; }
  const NimbralHost& Host() const { return _host; }
  int64_t SocketID() const { return _socketId; }
  NimbralSocketAddressType AddressType() const { return _addressType; }
  NimbralSocketProtocolType SocketProtocol() const { return NimbralSocketProtocolType::TCP; }
  int64_t BytesSent() const { return _socket.Sent(); }
  int64_t BytesReceived() const { return _socket.Received(); }
  const std::string& WebSocketKey() const { return _webSocketKey; }  // the server's answer to it, once open

 private:
  void Send(const NimbralWebSocketFrame& frame);
  void SendHandshake();
  void ReadHandshake();
  void ReadFrames();
  void Process(NimbralWebSocketFrame frame);
  void Answer(const NimbralWebSocketFrame& frame);
  void Fail(NimbralWebSocketCloseStatus code);
  void AddFragment(NimbralWebSocketFrame frame);
  void OnMessage(NimbralWebSocketFrame whole);
  void Queue(NimbralWebSocketEventType type, std::string data = "");

  const NimbralSocketAddressType _addressType;
  const int64_t _socketId;
  Socket _socket;
  NimbralHost _host;
  NimbralWebSocketState _state = NimbralWebSocketState::None;
  std::string _webSocketKey;
  std::string _received;                            // an incomplete frame
  std::optional<NimbralWebSocketFrame> _fragments;  // the parts of an unfinished message, joined
  std::vector<NimbralWebSocketEvent> _events;
  int32_t _unreadAnswers = 0;  // since everything was last sent
};
