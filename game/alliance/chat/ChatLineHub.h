#pragma once

#include "engine/objects/Object.h"
#include "game/net/session/ChatMessage.h"

class Label;
class Widget;

struct ChatLineUtil {
  // The sender and the message, ready for a label. The only markup in it is the sender's color.
  static std::string BuildChatLine(const ChatMessage& message, int32_t messageLength);
};

// A message, and how long ago it was sent.
class ChatLineHub final : public Component {
 public:
  static void Describe(Type<ChatLineHub>& type);

  void Setup(const ChatMessage& message);
  int64_t MessageIndex() const { return _message.index; }
  void UpdateChatTimestamp();
  void InspectPlayer();

 private:
  Ref<Label> fullMessageLabel, timestampLabel;
  Ref<Widget> ground;
  ChatMessage _message;
  int64_t _lastTimeDiff = -1;
};
