#include "game/net/session/ChatChannel.h"

#include "game/app/LoggingManager.h"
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

void ChatChannel::AddNewChatMessage(const Json::Value& message) {
  if (!message.IsEmpty() && Add(message)) NotifyNewMessages(static_cast<int32_t>(_chatBuffer.size()) - 1, 1);
}

// At its place by index, unless it is there already. Some back ends send a message as text.
bool ChatChannel::Add(Json::Value message) {
  if (message.IsString()) message = Json::Parser::Parse(message.View());
  ChatMessage added = ChatMessage::FromJson(message);
  const auto place = std::ranges::lower_bound(_chatBuffer, added.index, {}, &ChatMessage::index);
  if (place != _chatBuffer.end() && place->index == added.index) return false;
  _chatBuffer.insert(place, std::move(added));
  return true;
}

void ChatChannel::NotifyNewMessages(int32_t newMessageIndex, int32_t newMessageCount) {
  const std::vector<Ref<IChatChannelListener>> listeners = _listeners;
  for (const Ref<IChatChannelListener>& listener : listeners) {
    if (listener) listener->OnMessageReceived(_chatBuffer, newMessageIndex, newMessageCount);
  }
}

void ChatChannel::RegisterChatSocket(const std::string& chatSocketID) {
  _chatSocketID = chatSocketID;
  NimbralHost host =
      _inet->Endpoint().TryGetServiceHost(NimbralServices::ChatBroadcast).value_or(NimbralHost());
  host.path = chatSocketID;
  _webSocket = _inet->SocketEngine().AcquireWebSocket(Socket::Family::Ipv4);
  _inet->SocketEngine().AddWebSocketEventListener(this);
  _webSocket->Connect(host);
}

void ChatChannel::UnregisterChatSocket() {
  if (_chatSocketID.empty()) return;
  _chatSocketID.clear();
  if (!_webSocket) return;  // the client has been torn down
  _inet->SocketEngine().RemoveWebSocketEventListener(this);
  _inet->SocketEngine().ReleaseWebSocket(_webSocket);
}

void ChatChannel::HandleWebSocketEvent(const NimbralWebSocketEvent& event) {
  if (!_webSocket || event.socketId != _webSocket->SocketID() ||
      event.type != NimbralWebSocketEventType::Text)
    return;
  try {
    AddNewChatMessage(Json::Parser::Parse(event.data));
  } catch (const std::exception& exception) {
    LoggingManager::Log(exception.what());
  }
}
