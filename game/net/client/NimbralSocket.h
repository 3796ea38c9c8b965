#pragma once

#include "engine/base/Action.h"
#include "engine/web/Socket.h"
#include "game/net/client/NimbralHost.h"
#include "json/Enum.h"

JSON_ENUM(NimbralSocketState, None, Connecting, Connected, Closing, Closed);
JSON_ENUM(NimbralSocketProtocolType, TCP, UDP);
JSON_ENUM(NimbralSocketAddressType, IPv4, IPv6);

// A plain TCP or UDP connection. The socket engine polls it, so its callbacks come on the main thread.
class NimbralSocket : public Tracked {
 public:
  NimbralSocket(NimbralSocketAddressType addressType, NimbralSocketProtocolType protocolType);

  // Calls back also when it has failed: the socket is closed then.
  void Connect(const NimbralHost& host, Action<> onConnect = {});
  void Update();

  // From now on, what comes can be read; the callback says that there is something new.
  void Receive(Action<> onReceive = {});
  std::string Read(size_t length);  // at most so much of what has come
  bool HasData() const { return !_receiveBuffer.empty(); }

  void Send(std::string_view data);
  void Write(std::string_view data) { _sendBuffer += data; }  // goes out in one piece, at the next update

  void Disconnect(Action<> onDisconnect = {});  // once everything has gone out
  void Close();                                 // at once
  void Abandon();  // closes it for good: references read as null, nobody is called any more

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

// The sockets of each kind are counted on from the device's tick count.
template <class Kind>
int64_t NextSocketID(uint32_t tickCount) {
  static int64_t lastId = static_cast<int32_t>(tickCount);
  return ++lastId;
}
