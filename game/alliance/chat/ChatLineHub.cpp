#include "game/alliance/chat/ChatLineHub.h"

#include "engine/base/Utf8.h"
#include "engine/toolkit/Label.h"
#include "game/alliance/AllianceScreens.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ChatConfigManager.h"

static const Json::Registered<ChatLineHub> registered;

using namespace AllianceScreens;

std::string ChatLineUtil::BuildChatLine(const ChatMessage& message, int32_t messageLength) {
  const std::string text = TextBlock::StripMarkup(Shortened(message.message, messageLength));
  // The message decides in which direction the line is read. The name keeps its own direction.
  const std::string name = KeptApart(TextBlock::StripMarkup(message.username), IsFromRight(text));
  return message.color + name + ":[-] " + text;
}

void ChatLineHub::Describe(Type<ChatLineHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(ChatLineHub, fullMessageLabel, timestampLabel, ground);
  type.Operation("InspectPlayer", &ChatLineHub::InspectPlayer);
}

void ChatLineHub::Setup(const ChatMessage& message) {
  _message = message;
  _lastTimeDiff = -1;
  fullMessageLabel->SetText(ChatLineUtil::BuildChatLine(
      message, App().GetChatConfigManager().Settings().ChatHubLineCharacterCount));
  // The line is as high as its text, but never too low to tap on.
  constexpr int32_t lowest = 52, edges = 6;
  const int32_t height = std::max(fullMessageLabel->Height() + edges, lowest);
  for (const Ref<Widget>& widget : {Owner().Get<Widget>(), ground}) widget->SetSize(widget->Width(), height);
  UpdateChatTimestamp();
}

void ChatLineHub::UpdateChatTimestamp() {
  constexpr int64_t justNow = 15;
  const int64_t age = std::max<int64_t>(ServerTime::Now - _message.timestamp, 0);
  if (std::exchange(_lastTimeDiff, age) == age) return;
  timestampLabel->SetText(TimeHelpers::FormatTimeAgoShort(App().GetLocalizationManager(), age, justNow));
}

void ChatLineHub::InspectPlayer() {
  Inspect(*this, _message.userID, _message.username, "chat_hub_inspect");
}
