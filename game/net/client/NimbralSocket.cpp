#include "game/net/client/NimbralSocket.h"

#include "engine/base/Clock.h"

namespace {

int64_t NextSocketId() {
  static int64_t lastId = Clock::Milliseconds();
  return ++lastId;
}

}  // namespace

NimbralSocket::NimbralSocket(Socket::Family addressType, Socket::Protocol protocol)
    : _addressType(addressType),
      _protocol(protocol),
      _socketId(NextSocketId()),
      _socket(protocol, addressType) {}

void NimbralSocket::Connect(const NimbralHost& host, Action<> onConnect) {
  _host = host;
  _onConnect = std::move(onConnect);
  _socket.Connect(host.url, host.port);
}

void NimbralSocket::Update() {
  _socket.Poll();
  _received += _socket.Receive();
  if (IsConnected()) std::exchange(_onConnect, {})();
}

std::string NimbralSocket::Read(size_t length) {
  const std::string data = _received.substr(0, length);
  _received.erase(0, length);
  return data;
}
