#pragma once

#include "engine/base/Tracked.h"
#include "engine/web/Socket.h"
#include "game/net/client/NimbralHost.h"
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
  explicit NimbralWebSocket(Socket::Family addressType);

  void Connect(const NimbralHost& host);
  void Connect(const std::string& host, int32_t port) { Connect({"ws", host, port, ""}); }
  void Update();

  // Text and binary messages, whole.
  void Send(std::string_view text);
  void SendBinary(std::string_view data);
  void Close(NimbralWebSocketCloseStatus code,
             std::string_view reason = "");  // the server then ends the line
  void Disconnect();

  bool HasEvents() const { return !_events.empty(); }
  NimbralWebSocketEvent NextEvent();  // the newest first

  NimbralWebSocketState State() const { return _state; }
  bool IsConnected() const { return _socket.Now() == Socket::State::Connected; }
  const NimbralHost& Host() const { return _host; }
  int64_t SocketID() const { return _socketId; }
  Socket::Family AddressType() const { return _addressType; }
  int64_t BytesSent() const { return _socket.Sent(); }
  int64_t BytesReceived() const { return _socket.Received(); }
  const std::string& WebSocketKey() const { return _webSocketKey; }  // the server's answer to it, once open

 private:
  void Send(const NimbralWebSocketFrame& frame) { _socket.Send(frame.GetBytes()); }
  void SendHandshake();
  void ReadHandshake();
  void ReadFrames();
  void Process(NimbralWebSocketFrame frame);
  void OnMessage(NimbralWebSocketFrameOpCode kind, std::string data);
  void Queue(NimbralWebSocketEventType type, std::string data = "");

  const Socket::Family _addressType;
  const int64_t _socketId;
  Socket _socket;
  NimbralHost _host;
  NimbralWebSocketState _state = NimbralWebSocketState::None;
  std::string _webSocketKey;
  std::string _received;                            // not yet a whole frame
  std::optional<NimbralWebSocketFrame> _fragments;  // of an unfinished message, joined
  std::vector<NimbralWebSocketEvent> _events;
};
