#pragma once

#include "game/alliance/chat/ChatController.h"
#include "game/alliance/chat/ChatLineHub.h"

class ScrollView;
class TabRow;
class Table;
class TextInput;

// The chat. It has three groups, and shows one of them, with the newest message first.
class ChatHub final : public Component, public IChatChannelListener {
 public:
  static void Describe(Type<ChatHub>& type);

  void Setup(const std::string& startingGroupID, Action<> onBack);
  void Teardown();
  const std::string& CurrentGroup() const { return _currentGroupID; }

  void OnChatSubmit();
  void OnChatRoomChanged();
  void OnLanguageClicked();

  bool ListenerExists() const override { return !Gone(); }
  void OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t newMessageIndex,
                         int32_t newMessageCount) override;
  void OnFrame() override;

 private:
  void Listen();
  std::optional<ChatGroup> Group() const;
  void ShowGroup(const std::string& groupID);
  void Join();
  void Leave();
  void WaitForNextPoll();
  void ClearLines();
  void AddChatLine(const ChatMessage& message);
  void TakeBack(const std::string& line, const Json::Value& error);
  void HandlePollFailure(const std::string& error);

  Ref<ScrollView> chatScrollView;
  Ref<Table> chatTable;
  Ref<TabRow> tabs;
  Ref<Label> currentRoomLabel, emptyLabel;
  Ref<Object> roomSelector, sendButton;
  Ref<TextInput> chatInput, roomInput;

  std::vector<Ref<ChatLineHub>> _chatLines;  // used as a ring once it is full
  size_t _nextLine = 0;
  std::string _currentGroupID, _joinedChannel;
  int64_t _lastSeenIndex = 0;
  float _timeLeft = 0;  // until the next poll
  Action<> _onBack;
  bool _errored = false;  // the player has been told about an error
  Listening _heard;
};
