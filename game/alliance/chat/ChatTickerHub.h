#pragma once

#include "game/alliance/chat/ChatController.h"

class Label;
class Widget;

// A single line on a screen that shows a group's messages one by one. It continues where it stopped last
// time.
class ChatTickerHub final : public Component, public IChatChannelListener {
 public:
  static constexpr const char* CurrentIndexPlayerPref = "CurrentIndexPlayerPref::";  // plus the group's id
  static void Describe(Type<ChatTickerHub>& type);

  void Setup(const std::string& groupId);  // can be called again once the group exists
  void Teardown();
  void SetVisible(bool visible, bool force);

  bool ListenerExists() const override { return !_groupId.empty(); }
  void OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t newMessageIndex,
                         int32_t newMessageCount) override;
  void OnFrame() override;
  void OnDestroyed() override { Teardown(); }

 private:
  size_t FirstPosition() const;
  void ShowNextLine();
  void OnPollFailure(const std::string& error);
  std::string StoredIndexKey() const { return CurrentIndexPlayerPref + _groupId; }

  Ref<Widget> chatLineContainer;
  std::vector<Ref<Label>> chatLineBuffer;  // used in turn

  std::string _groupId;
  ChatGroup _chatGroup;
  std::vector<ChatMessage> _messageBuffer;
  size_t _position = 0;  // of the next message
  size_t _currentChatLine = 0;
  float _displayTimer = 0, _refreshTimer = 0;
  Listening _heard;
};
