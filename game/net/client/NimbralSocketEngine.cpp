#include "game/net/client/NimbralSocketEngine.h"

#include "engine/base/Bin.h"

namespace {

// References to the sockets that are active now, because a listener may add and release sockets.
template <class T>
std::vector<Ref<T>> RefsTo(const std::vector<std::unique_ptr<T>>& sockets) {
  std::vector<Ref<T>> refs;
  for (const std::unique_ptr<T>& socket : sockets) refs.emplace_back(socket.get());
  return refs;
}

// Does not delete the socket at once, because it may be running a callback.
template <class T>
void Release(std::vector<std::unique_ptr<T>>& sockets, const Ref<T>& handle) {
  const auto place = std::ranges::find(sockets, handle.Get(), &std::unique_ptr<T>::get);
  if (place == sockets.end()) return;
  (*place)->Abandon();
  Bin::Add(std::move(*place));
  sockets.erase(place);
}

}  // namespace

void NimbralSocketEngine::Update() {
  for (const Ref<NimbralWebSocket>& socket : RefsTo(_activeWebSockets)) {
    if (socket) socket->Update();
    while (socket && socket->HasEvents()) Tell(socket->NextEvent());
  }
  for (const Ref<NimbralSocket>& socket : RefsTo(_activeSockets)) {
    if (socket) socket->Update();
  }
}

void NimbralSocketEngine::Tell(const NimbralWebSocketEvent& event) const {
  const std::vector<Ref<INimbralWebSocketEventListener>> listeners = _webSocketEventListeners;
  for (const Ref<INimbralWebSocketEventListener>& listener : listeners) {
    if (listener) listener->HandleWebSocketEvent(event);
  }
}

void NimbralSocketEngine::Teardown() {
  _webSocketEventListeners.clear();
  for (const std::unique_ptr<NimbralWebSocket>& socket : _activeWebSockets)
    socket->Close(NimbralWebSocketCloseStatus::NoStatus);
  for (const NimbralWebSocketHandle& handle : RefsTo(_activeWebSockets)) ReleaseWebSocket(handle);
  for (const NimbralSocketHandle& handle : RefsTo(_activeSockets)) ReleaseSocket(handle);
}

NimbralWebSocketHandle NimbralSocketEngine::AcquireWebSocket(NimbralSocketAddressType addressType) {
  return _activeWebSockets.emplace_back(std::make_unique<NimbralWebSocket>(addressType)).get();
}

void NimbralSocketEngine::ReleaseWebSocket(const NimbralWebSocketHandle& handle) {
  Release(_activeWebSockets, handle);
}

NimbralSocketHandle NimbralSocketEngine::AcquireSocket(NimbralSocketAddressType addressType,
                                                       NimbralSocketProtocolType protocol,
                                                       const NimbralHost& host, Action<> onConnect) {
  NimbralSocket& socket =
      *_activeSockets.emplace_back(std::make_unique<NimbralSocket>(addressType, protocol));
  socket.Connect(host, std::move(onConnect));
  return &socket;
}

void NimbralSocketEngine::ReleaseSocket(const NimbralSocketHandle& handle) {
  Release(_activeSockets, handle);
}

void NimbralSocketEngine::AddWebSocketEventListener(INimbralWebSocketEventListener* listener) {
  _webSocketEventListeners.emplace_back(listener);
}

void NimbralSocketEngine::RemoveWebSocketEventListener(INimbralWebSocketEventListener* listener) {
  const auto place =
      std::ranges::find(_webSocketEventListeners, listener, &Ref<INimbralWebSocketEventListener>::Get);
  if (place != _webSocketEventListeners.end()) _webSocketEventListeners.erase(place);
}

std::vector<NimbralWebSocketStat> NimbralSocketEngine::GetWebSocketStats() const {
  std::vector<NimbralWebSocketStat> stats;
  for (const std::unique_ptr<NimbralWebSocket>& one : _activeWebSockets) {
    stats.push_back({one->Host(), one->IsConnected(), one->SocketID(), one->WebSocketKey(), one->State(),
                     one->AddressType(), one->SocketProtocol(), one->BytesSent(), one->BytesReceived()});
  }
  return stats;
}

std::vector<NimbralSocketStat> NimbralSocketEngine::GetSocketStats() const {
  std::vector<NimbralSocketStat> stats;
  for (const std::unique_ptr<NimbralSocket>& one : _activeSockets) {
    stats.push_back({one->Host(), one->IsConnected(), one->SocketID(), one->State(), one->AddressType(),
                     one->SocketProtocol(), one->BytesSent(), one->BytesReceived()});
  }
  return stats;
}
