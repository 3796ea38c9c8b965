#include "game/net/session/ChatChannelManager.h"

#include "engine/base/Bin.h"
#include "json/Converter.h"

void ChatChannelManager::Setup(NimbralNet& client, IChatServiceProvider& chatService) {
  _inet = &client;
  _chatService = &chatService;
}

void ChatChannelManager::Teardown() {
  while (!_activeChannels.empty()) RemoveChannel(_activeChannels.back()->ChannelID());
  _chatService = nullptr;
  _inet = nullptr;
}

Ref<ChatChannel> ChatChannelManager::TryGetChannel(std::string_view channelID) const {
  for (const std::unique_ptr<ChatChannel>& channel : _activeChannels) {
    if (channel->ChannelID() == channelID) return channel.get();
  }
  return nullptr;
}

void ChatChannelManager::AddChannel(const std::string& channelID) {
  if (!TryGetChannel(channelID)) _activeChannels.push_back(std::make_unique<ChatChannel>(channelID, _inet));
}

void ChatChannelManager::RemoveChannel(std::string_view channelID) {
  const auto place = std::ranges::find(_activeChannels, channelID, &ChatChannel::ChannelID);
  if (place == _activeChannels.end()) return;
  std::unique_ptr<ChatChannel> channel = std::move(*place);
  _activeChannels.erase(place);
  channel->RemoveAllListeners();
  channel->UnregisterChatSocket();
  Bin::Add(std::move(channel));  // deleted later, because it may be calling a listener
}

void ChatChannelManager::OpenChat(const std::string& channelID, Ref<IChatChannelListener> listener,
                                  OnOpened onSuccess, OnError onError) {
  RemoveChannel(channelID);
  const OnOpened opened(this, [=, this](const std::string& id, int64_t lastIndex) {
    AddChatListener(id, listener);
    onSuccess(id, lastIndex);
  });
  Subscribe(channelID, opened, onError);
}

void ChatChannelManager::Subscribe(const std::string& channelID, OnOpened onSuccess, OnError onError) {
  const OnError subscribed(this, [=, this](const Json::Value& reply) {
    if (const Json::Value time = reply["TickerRefreshTime"]; !time.IsNull())
      _tickerRefreshTime = time.AsFloat();
    if (const Json::Value time = reply["ChatRoomRefreshTime"]; !time.IsNull())
      _chatRoomRefreshTime = time.AsFloat();
    AddChannel(channelID);
    onSuccess(channelID, ProcessPoll(reply["Result"], channelID));
  });
  _chatService->Subscribe(channelID, subscribed, onError);
}

void ChatChannelManager::Unsubscribe(const std::string& channelID, Action<const std::string&> onSuccess,
                                     OnError onError) {
  const OnError unsubscribed(this, [=, this](const Json::Value& reply) {
    const std::string left = reply["channel"].Text();
    RemoveChannel(left);
    onSuccess(left);
  });
  _chatService->Unsubscribe(channelID, unsubscribed, onError);
}

void ChatChannelManager::CloseChat(const std::string& channelID, bool removeChannel) {
  if (removeChannel) return RemoveChannel(channelID);
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) {
    channel->RemoveAllListeners();
    channel->UnregisterChatSocket();
  }
}

void ChatChannelManager::Send(const std::string& channelID, const std::string& msg,
                              const std::string& language, int64_t lastSeenIndex, OnLastIndex onSuccess,
                              OnError onError) {
  const OnError sent(this, [=, this](const Json::Value& reply) { onSuccess(ProcessPoll(reply, channelID)); });
  _chatService->Send(channelID, msg, language, lastSeenIndex, sent, onError);
}

void ChatChannelManager::Poll(const std::string& channelID, int64_t lastSeenIndex,
                              int32_t maxMessagesToReturn, OnLastIndex onSuccess, OnError onError) {
  const OnError polled(this, [=, this](const Json::Value& reply) {
    if (!reply["error"].IsNull()) return onError(reply);
    onSuccess(ProcessPoll(reply, channelID));
  });
  _chatService->Poll(channelID, lastSeenIndex, maxMessagesToReturn, polled, onError);
}

void ChatChannelManager::PollWithRanks(const std::string& channelID, int64_t lastSeenIndex,
                                       int32_t maxMessagesToReturn, Action<Json::Value, int64_t> onSuccess,
                                       OnError onError) {
  const OnError polled(this, [=, this](const Json::Value& reply) {
    if (!reply["error"].IsNull()) return onError(reply);
    onSuccess(reply["memberList"], ProcessPoll(reply, channelID));
  });
  _chatService->PollWithRanks(channelID, lastSeenIndex, maxMessagesToReturn, polled, onError);
}

int64_t ChatChannelManager::ProcessPoll(const Json::Value& response, std::string_view channelID) {
  const Json::Value messages = response["messages"];
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) {
    channel->AddNewChatMessages(messages);
    return channel->LastSeenIndex();
  }
  return messages.IsEmpty() ? 0 : messages[messages.Size() - 1]["index"].AsLong();
}

void ChatChannelManager::List(OnNames onSuccess, OnError onError) {
  _chatService->List(
      [onSuccess](const Json::Value& reply) { onSuccess(Json::Converter::AsStringList(reply)); }, onError);
}

void ChatChannelManager::Subscriptions(OnNames onSuccess, OnError onError) {
  _chatService->Subscriptions(
      [onSuccess](const Json::Value& reply) { onSuccess(Json::Converter::AsStringList(reply)); }, onError);
}

void ChatChannelManager::RequestRealtime(const std::string& channelID,
                                         Action<const std::string&, const std::string&> onSuccess,
                                         OnError onError) {
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) channel->UnregisterChatSocket();
  const OnError granted(this, [=, this](const Json::Value& reply) {
    const std::string chatSocketID = reply.Text();
    if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) channel->RegisterChatSocket(chatSocketID);
    onSuccess(channelID, chatSocketID);
  });
  _chatService->RequestRealtime(channelID, granted, onError);
}

void ChatChannelManager::FillChatChannelBuffer(std::string_view channelID) {
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) channel->NotifyMessages();
}

void ChatChannelManager::AddChatListener(std::string_view channelID,
                                         const Ref<IChatChannelListener>& listener) {
  const Ref<ChatChannel> channel = TryGetChannel(channelID);
  if (channel && listener && listener->ListenerExists()) channel->AddListener(listener.Get());
}

void ChatChannelManager::RemoveChatListener(std::string_view channelID, IChatChannelListener* listener) {
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) channel->RemoveListener(listener);
}

void ChatChannelManager::RemoveAllChatListeners(std::string_view channelID) {
  if (const Ref<ChatChannel> channel = TryGetChannel(channelID)) channel->RemoveAllListeners();
}
