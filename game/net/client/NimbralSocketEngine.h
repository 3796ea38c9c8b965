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
  Socket::State state;
  Socket::Family addressType;
  Socket::Protocol socketProtocol;
  int64_t bytesSent, bytesReceived;
};

struct NimbralWebSocketStat {
  NimbralHost host;
  bool isConnected;
  int64_t socketId;
  std::string webSocketKey;
  NimbralWebSocketState state;
  Socket::Family addressType;
  int64_t bytesSent, bytesReceived;
};

// Owns every connection that is no request. Who acquires a socket gets a reference, which reads as null once
// the socket is released; releasing also ends the connection.
class NimbralSocketEngine : public Tracked {
 public:
  void Update();
  void Teardown();

  Ref<NimbralWebSocket> AcquireWebSocket(Socket::Family addressType);  // not yet connected
  void ReleaseWebSocket(const Ref<NimbralWebSocket>& webSocket);
  Ref<NimbralSocket> AcquireSocket(Socket::Family addressType, Socket::Protocol protocol,
                                   const NimbralHost& host, Action<> onConnect);
  void ReleaseSocket(const Ref<NimbralSocket>& socket);

  void AddWebSocketEventListener(INimbralWebSocketEventListener* listener);
  void RemoveWebSocketEventListener(INimbralWebSocketEventListener* listener);
  void RemoveAllWebSocketEventListeners() { _webSocketEventListeners.clear(); }

  int32_t ActiveWebSockets() const { return static_cast<int32_t>(_activeWebSockets.size()); }
  int32_t ActiveSockets() const { return static_cast<int32_t>(_activeSockets.size()); }
  std::vector<NimbralWebSocketStat> GetWebSocketStats() const;
  std::vector<NimbralSocketStat> GetSocketStats() const;

 private:
  void Tell(const NimbralWebSocketEvent& event) const;

  std::vector<std::unique_ptr<NimbralWebSocket>> _activeWebSockets;
  std::vector<std::unique_ptr<NimbralSocket>> _activeSockets;
  std::vector<Ref<INimbralWebSocketEventListener>> _webSocketEventListeners;  // one may stand here twice
};
