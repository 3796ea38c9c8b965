#pragma once

#include "engine/base/Action.h"
#include "engine/web/Socket.h"
#include "game/net/client/NimbralHost.h"

// A plain TCP or UDP connection. The socket engine polls it.
class NimbralSocket : public Tracked {
 public:
  NimbralSocket(Socket::Family addressType, Socket::Protocol protocol);

  void Connect(const NimbralHost& host, Action<> onConnect);  // not called when it fails
  void Update();
  void Send(std::string_view data) { _socket.Send(data); }
  std::string Read(size_t length);  // at most so much of what has come
  bool HasData() const { return !_received.empty(); }
  void Close() { _socket.Close(); }

  Socket::State State() const { return _socket.Now(); }
  bool IsConnected() const { return State() == Socket::State::Connected; }
  const NimbralHost& Host() const { return _host; }
  int64_t SocketID() const { return _socketId; }
  Socket::Family AddressType() const { return _addressType; }
  Socket::Protocol Protocol() const { return _protocol; }
  int64_t BytesSent() const { return _socket.Sent(); }
  int64_t BytesReceived() const { return _socket.Received(); }

 private:
  const Socket::Family _addressType;
  const Socket::Protocol _protocol;
  const int64_t _socketId;
  Socket _socket;
  NimbralHost _host;
  Action<> _onConnect;
  std::string _received;
};
