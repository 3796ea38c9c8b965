#pragma once

#include "game/net/session/ChatChannel.h"
#include "game/net/session/IChatServiceProvider.h"

// The chat channels that the player has open. What callers give as onError goes to the back end as it is.
class ChatChannelManager : public Tracked {
 public:
  using OnError = IChatServiceProvider::Reply;
  using OnLastIndex = Action<int64_t>;                   // of the newest message: where the next poll begins
  using OnOpened = Action<const std::string&, int64_t>;  // channel and last index
  using OnNames = Action<const std::vector<std::string>&>;

  void Setup(NimbralNet& client, IChatServiceProvider& chatService);
  void Teardown();

  Ref<ChatChannel> TryGetChannel(std::string_view channelID) const;
  void AddChannel(const std::string& channelID);
  void RemoveChannel(std::string_view channelID);

  // Starts afresh: an open channel of that name is closed first.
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
                     Action<Json::Value, int64_t> onSuccess, OnError onError);  // with the "memberList"
  int64_t ProcessPoll(const Json::Value& response, std::string_view channelID);

  void List(OnNames onSuccess, OnError onError);
  void Subscriptions(OnNames onSuccess, OnError onError);
  void RequestRealtime(const std::string& channelID, Action<const std::string&, const std::string&> onSuccess,
                       OnError onError);

  void FillChatChannelBuffer(std::string_view channelID);  // tells its listeners everything again
  void AddChatListener(std::string_view channelID, const Ref<IChatChannelListener>& listener);
  void RemoveChatListener(std::string_view channelID, IChatChannelListener* listener);
  void RemoveAllChatListeners(std::string_view channelID);

  // How often the hub's ticker and an open room ask for news, in seconds. The server may prescribe it.
  float TickerRefreshTime() const { return _tickerRefreshTime; }
  float ChatRoomRefreshTime() const { return _chatRoomRefreshTime; }

 private:
  Ref<IChatServiceProvider> _chatService;
  Ref<NimbralNet> _inet;
  std::vector<std::unique_ptr<ChatChannel>> _activeChannels;
  float _tickerRefreshTime = 450;
  float _chatRoomRefreshTime = 50;
};
