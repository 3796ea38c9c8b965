#include "game/net/client/NimbralSocket.h"

#include "engine/base/Clock.h"

NimbralSocket::NimbralSocket(NimbralSocketAddressType addressType, NimbralSocketProtocolType protocolType)
    : _addressType(addressType),
      _protocol(protocolType),
      _socketId(NextSocketID<NimbralSocket>(Clock::Milliseconds())),
      _localSocket(
          protocolType == NimbralSocketProtocolType::UDP ? Socket::Protocol::Udp : Socket::Protocol::Tcp,
          FamilyOf(addressType)) {}

void NimbralSocket::Connect(const NimbralHost& host, Action<> onConnect) {
  _host = host;
  _onConnect = std::move(onConnect);
  _state = NimbralSocketState::Connecting;
  _localSocket.Connect(host.url, host.port);
}

void NimbralSocket::Update() {
  if (IsConnected()) _localSocket.Send(std::exchange(_sendBuffer, {}));
  _localSocket.Poll();
  if (_state == NimbralSocketState::Connecting) FinishConnecting();
  if (_receiving) TakeWhatCame();

  const bool hasEnded = _localSocket.Now() == Socket::State::Closed;
  const bool mayEnd = _state == NimbralSocketState::Closing && !(IsConnected() && _localSocket.IsSending());
  if (!hasEnded && !mayEnd) return;
  Close();
  std::exchange(_onDisconnect, {})();
}

void NimbralSocket::FinishConnecting() {
  if (_localSocket.Now() == Socket::State::Connecting) return;
  _state = IsConnected() ? NimbralSocketState::Connected : NimbralSocketState::Closed;
  std::exchange(_onConnect, {})();
}

void NimbralSocket::Receive(Action<> onReceive) {
  _receiving = true;
  _onReceive = std::move(onReceive);
}

void NimbralSocket::TakeWhatCame() {
  const std::string bytes = _localSocket.Receive();
  if (bytes.empty()) return;
  _receiveBuffer += bytes;
  _onReceive();
}

std::string NimbralSocket::Read(size_t length) {
  const std::string data = _receiveBuffer.substr(0, length);
  _receiveBuffer.erase(0, length);
  return data;
}

void NimbralSocket::Send(std::string_view data) {
  _localSocket.Send(std::exchange(_sendBuffer, {}));  // earlier data first
  _localSocket.Send(data);
}

void NimbralSocket::Disconnect(Action<> onDisconnect) {
  _state = NimbralSocketState::Closing;
  _onDisconnect = std::move(onDisconnect);
  _localSocket.Send(std::exchange(_sendBuffer, {}));
}

void NimbralSocket::Close() {
  _state = NimbralSocketState::Closed;
  _localSocket.Close();
}

void NimbralSocket::Abandon() {
  _onConnect = _onReceive = _onDisconnect = nullptr;
  Close();
  MarkGone();
}
