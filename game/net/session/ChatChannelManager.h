#pragma once

#include "game/net/session/ChatChannel.h"
#include "game/net/session/IChatServiceProvider.h"

// The chat channels that the player has open. `onError` is passed on to the chat service unchanged.
class ChatChannelManager : public Tracked {
 public:
  using OnError = IChatServiceProvider::Reply;
  using OnLastIndex = Action<int64_t>;                   // of the newest message; the next poll starts there
  using OnOpened = Action<const std::string&, int64_t>;  // channel and last index
  using OnNames = Action<const std::vector<std::string>&>;

  void Setup(NimbralNet& client, IChatServiceProvider& chatService);
  void Teardown();

  Ref<ChatChannel> TryGetChannel(std::string_view channelID) const;
  void AddChannel(const std::string& channelID);
  void RemoveChannel(std::string_view channelID);

  // If the channel is already open, this closes it first.
  void OpenChat(const std::string& channelID, Ref<IChatChannelListener> listener, OnOpened onSuccess,
                OnError onError);
  void Subscribe(const std::string& channelID, OnOpened onSuccess, OnError onError);
  void Unsubscribe(const std::string& channelID, Action<const std::string&> onSuccess, OnError onError);
  void CloseChat(const std::string& channelID, bool removeChannel);

  void Send(const std::string& channelID, const std::string& msg, const std::string& language,
            int64_t lastSeenIndex, OnLastIndex onSuccess, OnError onError);
  void Poll(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn,
            OnLastIndex onSuccess, OnError onError);
  void PollWithRanks(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn,
                     Action<Json::Value, int64_t> onSuccess, OnError onError);  // includes the "memberList"
  int64_t ProcessPoll(const Json::Value& response, std::string_view channelID);

  void List(OnNames onSuccess, OnError onError);
  void Subscriptions(OnNames onSuccess, OnError onError);
  void RequestRealtime(const std::string& channelID, Action<const std::string&, const std::string&> onSuccess,
                       OnError onError);

  void FillChatChannelBuffer(std::string_view channelID);  // sends all messages to its listeners again
  void AddChatListener(std::string_view channelID, const Ref<IChatChannelListener>& listener);
  void RemoveChatListener(std::string_view channelID, IChatChannelListener* listener);
  void RemoveAllChatListeners(std::string_view channelID);

  // Seconds between polls, for the ticker in the hub and for an open room. The server can change them.
  float TickerRefreshTime() const { return _tickerRefreshTime; }
  float ChatRoomRefreshTime() const { return _chatRoomRefreshTime; }

 private:
  Ref<IChatServiceProvider> _chatService;
  Ref<NimbralNet> _inet;
  std::vector<std::unique_ptr<ChatChannel>> _activeChannels;
  float _tickerRefreshTime = 450;
  float _chatRoomRefreshTime = 50;
};
