#pragma once

#include "game/net/client/NimbralSocket.h"
#include "game/net/client/NimbralWebSocketFrame.h"

JSON_ENUM(NimbralWebSocketState, None, Connecting, Connected, Open, Closing, Closed);
JSON_ENUM(NimbralWebSocketEventType, Connected, Open, Closed, Text, Binary);

struct NimbralWebSocketEvent {
  int64_t socketId;
  NimbralWebSocketEventType type;
  std::string data;  // of Text and Binary
};

// A web socket without TLS. The socket engine polls it and hands on what happened.
class NimbralWebSocket : public Tracked {
 public:
  explicit NimbralWebSocket(NimbralSocketAddressType addressType);

  void Connect(const NimbralHost& host);
  void Connect(const std::string& host, int32_t port) { Connect({"ws", host, port, ""}); }
  void Update();

  // Text and binary messages, whole. Before the line stands they go nowhere.
  void Send(std::string_view text);
  void SendBinary(std::string_view data);
  void Close(NimbralWebSocketCloseStatus code,
             std::string_view reason = "");  // the server then ends the line
  void Disconnect();
  void Abandon();  // says goodbye and ends the line for good: references read as null

  bool HasEvents() const { return !_events.empty(); }
  NimbralWebSocketEvent NextEvent();  // the newest first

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
  std::string _received;                            // not yet a whole frame
  std::optional<NimbralWebSocketFrame> _fragments;  // of an unfinished message, joined
  std::vector<NimbralWebSocketEvent> _events;
  int32_t _unreadAnswers = 0;  // since the line last took everything
};
