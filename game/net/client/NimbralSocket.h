#pragma once

#include "engine/base/Action.h"
#include "engine/web/Socket.h"
#include "game/net/client/NimbralHost.h"
#include "json/Enum.h"

JSON_ENUM(NimbralSocketState, None, Connecting, Connected, Closing, Closed);
JSON_ENUM(NimbralSocketProtocolType, TCP, UDP);
JSON_ENUM(NimbralSocketAddressType, IPv4, IPv6);

// A plain TCP or UDP connection. The socket engine updates it, so its callbacks run on the main thread.
class NimbralSocket : public Tracked {
 public:
  NimbralSocket(NimbralSocketAddressType addressType, NimbralSocketProtocolType protocolType);

  // Also calls back after a failure; the socket is closed then.
  void Connect(const NimbralHost& host, Action<> onConnect = {});
  void Update();

  // Starts to receive data for Read. The callback runs whenever there is new data.
  void Receive(Action<> onReceive = {});
  std::string Read(size_t length);  // up to `length` bytes of the received data
  bool HasData() const { return !_receiveBuffer.empty(); }

  void Send(std::string_view data);
  void Write(std::string_view data) { _sendBuffer += data; }  // sent in one piece at the next update

  void Disconnect(Action<> onDisconnect = {});  // after everything has been sent
  void Close();                                 // immediately
  void Abandon();  // closes it forever; references become null, and there are no more callbacks

  NimbralSocketState State() const { return _state; }
  bool IsConnected() const { return _localSocket.Now() == Socket::State::Connected; }
  const NimbralHost& Host() const { return _host; }
  int32_t Port() const { return _host.port; }
  int64_t SocketID() const { return _socketId; }
  NimbralSocketAddressType AddressType() const { return _addressType; }
  NimbralSocketProtocolType SocketProtocol() const { return _protocol; }
  int64_t BytesSent() const { return _localSocket.Sent(); }
  int64_t BytesReceived() const { return _localSocket.Received(); }

 private:
  void FinishConnecting();
  void TakeWhatCame();

  const NimbralSocketAddressType _addressType;
  const NimbralSocketProtocolType _protocol;
  const int64_t _socketId;
  Socket _localSocket;
  NimbralHost _host;
  NimbralSocketState _state = NimbralSocketState::None;
  Action<> _onConnect, _onReceive, _onDisconnect;
  bool _receiving = false;
  std::string _receiveBuffer, _sendBuffer;
};

inline Socket::Family FamilyOf(NimbralSocketAddressType addressType) {
  return addressType == NimbralSocketAddressType::IPv6 ? Socket::Family::Ipv6 : Socket::Family::Ipv4;
}

// The ids for each kind of socket start at the device's tick count, and then count up.
template <class Kind>
int64_t NextSocketID(uint32_t tickCount) {
  static int64_t lastId = static_cast<int32_t>(tickCount);
  return ++lastId;
}
