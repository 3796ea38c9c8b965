#pragma once

#include "game/net/client/NimbralSocket.h"
#include "game/net/client/NimbralWebSocket.h"

// Hears of every web socket, and picks its own by the socket's id.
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

// A handle reads as null once its socket is released, and so do all its copies.
using NimbralSocketHandle = Ref<NimbralSocket>;
using NimbralWebSocketHandle = Ref<NimbralWebSocket>;

// Owns every connection that is no request. Releasing a socket also ends its connection.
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

  // --- nobody asks these yet
  NimbralSocketHandle AcquireSocket(NimbralSocketAddressType addressType, NimbralSocketProtocolType protocol,
                                    const NimbralHost& host, Action<> onConnect);
  void RemoveAllWebSocketEventListeners() { _webSocketEventListeners.clear(); }
  int32_t ActiveWebSockets() const { return static_cast<int32_t>(_activeWebSockets.size()); }
  int32_t ActiveSockets() const { return static_cast<int32_t>(_activeSockets.size()); }

 private:
  void Tell(const NimbralWebSocketEvent& event) const;

  std::vector<std::unique_ptr<NimbralWebSocket>> _activeWebSockets;
  std::vector<std::unique_ptr<NimbralSocket>> _activeSockets;
  std::vector<Ref<INimbralWebSocketEventListener>> _webSocketEventListeners;  // one may stand here twice
};
