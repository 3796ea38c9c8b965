#pragma once

#include "game/net/client/NimbralSocket.h"
#include "game/net/client/NimbralWebSocket.h"

// Gets the events of all web sockets. Use the socket's id to find the right ones.
class INimbralWebSocketEventListener {
 public:
  virtual ~INimbralWebSocketEventListener() = default;
  virtual void HandleWebSocketEvent(const NimbralWebSocketEvent& event) = 0;
};

struct NimbralSocketStat {
  NimbralHost host;
  bool isConnected;
  int64_t socketId;
  NimbralSocketState state;
  NimbralSocketAddressType addressType;
  NimbralSocketProtocolType socketProtocol;
  int64_t bytesSent, bytesReceived;
};

struct NimbralWebSocketStat {
  NimbralHost host;
  bool isConnected;
  int64_t socketId;
  std::string webSocketKey;
  NimbralWebSocketState state;
  NimbralSocketAddressType addressType;
  NimbralSocketProtocolType socketProtocol;
  int64_t bytesSent, bytesReceived;
};

// A handle and all its copies become null when the socket is released.
using NimbralSocketHandle = Ref<NimbralSocket>;
using NimbralWebSocketHandle = Ref<NimbralWebSocket>;

// Owns all connections that are not requests. Releasing a socket also closes its connection.
class NimbralSocketEngine : public Tracked {
 public:
  void Update();
  void Teardown();

  NimbralWebSocketHandle AcquireWebSocket(NimbralSocketAddressType addressType);  // not yet connected
  void ReleaseWebSocket(const NimbralWebSocketHandle& handle);
  void ReleaseSocket(const NimbralSocketHandle& handle);

  void AddWebSocketEventListener(INimbralWebSocketEventListener* listener);
  void RemoveWebSocketEventListener(INimbralWebSocketEventListener* listener);

  std::vector<NimbralWebSocketStat> GetWebSocketStats() const;
  std::vector<NimbralSocketStat> GetSocketStats() const;

  // --- used only by tests so far
  NimbralSocketHandle AcquireSocket(NimbralSocketAddressType addressType, NimbralSocketProtocolType protocol,
                                    const NimbralHost& host, Action<> onConnect);
  void RemoveAllWebSocketEventListeners() { _webSocketEventListeners.clear(); }
  int32_t ActiveWebSockets() const { return static_cast<int32_t>(_activeWebSockets.size()); }
  int32_t ActiveSockets() const { return static_cast<int32_t>(_activeSockets.size()); }

 private:
  void Tell(const NimbralWebSocketEvent& event) const;

  std::vector<std::unique_ptr<NimbralWebSocket>> _activeWebSockets;
  std::vector<std::unique_ptr<NimbralSocket>> _activeSockets;
  std::vector<Ref<INimbralWebSocketEventListener>> _webSocketEventListeners;  // may contain a listener twice
};
