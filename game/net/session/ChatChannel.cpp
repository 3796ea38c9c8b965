#include "game/net/session/ChatChannel.h"

#include "game/cellar/LoggingManager.h"
#include "json/Parser.h"

void ChatChannel::RemoveListener(IChatChannelListener* listener) {
  const auto place = std::ranges::find(_listeners, listener, &Ref<IChatChannelListener>::Get);
  if (place != _listeners.end()) _listeners.erase(place);
}

void ChatChannel::AddNewChatMessages(const Json::Value& messages) {
  const size_t start = _chatBuffer.size();
  for (const Json::Value& message : messages.Elements()) Add(message);
  if (_chatBuffer.size() > start)
    NotifyNewMessages(static_cast<int32_t>(start), static_cast<int32_t>(_chatBuffer.size() - start));
}

// Sockets deliver the newest message of a frame first, so listeners get the place where it really belongs.
void ChatChannel::AddNewChatMessage(const Json::Value& message) {
  if (message.IsEmpty()) return;
  if (const std::optional<int32_t> place = Add(message)) NotifyNewMessages(*place, 1);
}

// Returns the message's place, or nothing if it is already there. Some chat services send messages as text.
std::optional<int32_t> ChatChannel::Add(Json::Value message) {
  if (message.IsString()) message = Json::Parser::Parse(message.View());
  ChatMessage added = ChatMessage::FromJson(message);
  const auto next = std::ranges::lower_bound(_chatBuffer, added.index, {}, &ChatMessage::index);
  if (next != _chatBuffer.end() && next->index == added.index) return std::nullopt;
  const auto place = static_cast<int32_t>(next - _chatBuffer.begin());
  _chatBuffer.insert(next, std::move(added));
  return place;
}

void ChatChannel::NotifyNewMessages(int32_t newMessageIndex, int32_t newMessageCount) {
  const std::vector<Ref<IChatChannelListener>> listeners = _listeners;
  for (const Ref<IChatChannelListener>& listener : listeners) {
    if (listener) listener->OnMessageReceived(_chatBuffer, newMessageIndex, newMessageCount);
  }
}

void ChatChannel::RegisterChatSocket(const std::string& chatSocketID) {
  UnregisterChatSocket();
  _chatSocketID = chatSocketID;
  NimbralHost host =
      _inet->Endpoint().TryGetServiceHost(NimbralServices::ChatBroadcast).value_or(NimbralHost());
  host.path = chatSocketID;
  _webSocketHandle = _inet->SocketEngine().AcquireWebSocket(NimbralSocketAddressType::IPv4);
  _inet->SocketEngine().AddWebSocketEventListener(this);
  _webSocketHandle->Connect(host);
}

void ChatChannel::UnregisterChatSocket() {
  _chatSocketID.clear();
  if (!_webSocketHandle) return;  // there was none, or the client was torn down
  _inet->SocketEngine().RemoveWebSocketEventListener(this);
  _inet->SocketEngine().ReleaseWebSocket(_webSocketHandle);
}

void ChatChannel::HandleWebSocketEvent(const NimbralWebSocketEvent& event) {
  if (!_webSocketHandle || event.socketId != _webSocketHandle->SocketID()) return;
  if (event.type != NimbralWebSocketEventType::Text) return;
  try {
    AddNewChatMessage(Json::Parser::Parse(event.data));
  } catch (const std::exception& exception) {
    LoggingManager::Log(exception.what());
  }
}
