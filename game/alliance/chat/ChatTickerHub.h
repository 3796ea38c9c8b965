#pragma once

#include "game/alliance/chat/ChatController.h"

class Label;
class Widget;

// One line of a screen in which a group's messages pass by. It goes on where it was left.
class ChatTickerHub final : public Component, public IChatChannelListener {
 public:
  static constexpr const char* CurrentIndexPlayerPref = "CurrentIndexPlayerPref::";  // and the group's id
  static void Describe(Type<ChatTickerHub>& type);

  void Setup(const std::string& groupId);  // may come again, once there is such a group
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
  std::vector<Ref<Label>> chatLineBuffer;  // take turns

  std::string _groupId;
  ChatGroup _chatGroup;
  std::vector<ChatMessage> _messageBuffer;
  size_t _position = 0;  // of the message that comes next
  size_t _currentChatLine = 0;
  float _displayTimer = 0, _refreshTimer = 0;
  Listening _heard;
};
