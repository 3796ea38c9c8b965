#pragma once

#include "game/net/client/NimbralNet.h"
#include "game/net/session/ChatMessage.h"

// A screen that shows a channel.
class IChatChannelListener {
 public:
  virtual ~IChatChannelListener() = default;
  virtual bool ListenerExists() const = 0;
  // Gets all messages of the channel, and which of them are new.
  virtual void OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t newMessageIndex,
                                 int32_t newMessageCount) = 0;
};

// An open channel, with its messages in order and without duplicates, and with its listeners.
class ChatChannel : public Tracked, public INimbralWebSocketEventListener {
 public:
  ChatChannel(std::string channelID, Ref<NimbralNet> client)
      : _channelID(std::move(channelID)), _inet(std::move(client)) {}
  ~ChatChannel() override { UnregisterChatSocket(); }

  const std::string& ChannelID() const { return _channelID; }
  // 0 if there are no messages.
  int64_t LastSeenIndex() const { return _chatBuffer.empty() ? 0 : _chatBuffer.back().index; }

  void AddListener(IChatChannelListener* listener) { _listeners.emplace_back(listener); }
  void RemoveListener(IChatChannelListener* listener);  // only once, if it was added twice
  void RemoveAllListeners() { _listeners.clear(); }

  void AddNewChatMessages(const Json::Value& messages);
  void AddNewChatMessage(const Json::Value& message);
  void NotifyNewMessages(int32_t newMessageIndex, int32_t newMessageCount);
  void NotifyMessages() { NotifyNewMessages(0, static_cast<int32_t>(_chatBuffer.size())); }

  // Also gets messages through a web socket while one is registered.
  void RegisterChatSocket(const std::string& chatSocketID);
  void UnregisterChatSocket();
  void HandleWebSocketEvent(const NimbralWebSocketEvent& event) override;

  // --- used only by tests so far
  const std::string& ChatSocketID() const { return _chatSocketID; }
  const std::vector<ChatMessage>& ChatBuffer() const { return _chatBuffer; }
  int64_t LastSeenTimestamp() const { return _chatBuffer.empty() ? 0 : _chatBuffer.back().timestamp; }
  int64_t FirstSeenTimestamp() const { return _chatBuffer.empty() ? 0 : _chatBuffer.front().timestamp; }

 private:
  std::optional<int32_t> Add(Json::Value message);

  const std::string _channelID;
  const Ref<NimbralNet> _inet;
  std::string _chatSocketID;
  NimbralWebSocketHandle _webSocketHandle;
  std::vector<ChatMessage> _chatBuffer;
  std::vector<Ref<IChatChannelListener>> _listeners;  // may contain a listener twice
};
