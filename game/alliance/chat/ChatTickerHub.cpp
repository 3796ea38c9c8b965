#include "game/alliance/chat/ChatTickerHub.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/alliance/chat/ChatLineHub.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/system/OnlineTroubles.h"
#include "json/Text.h"

static const Json::Registered<ChatTickerHub> registered;

namespace {

constexpr float fade = 0.4f;

ChatController& ChatLogic() {
  return App().GetChatController();
}

const ChatSettings& Settings() {
  return App().GetChatConfigManager().Settings();
}

}  // namespace

void ChatTickerHub::Describe(Type<ChatTickerHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(ChatTickerHub, chatLineContainer, chatLineBuffer);
}

void ChatTickerHub::Setup(const std::string& groupId) {
  const std::optional<ChatGroup> group = ChatLogic().TryGetChatGroup(groupId);
  if (_groupId == groupId && group && group->channelId == _chatGroup.channelId) return;
  Teardown();
  chatLineContainer->Owner().SetActive(false);
  if (!group) return;
  _groupId = groupId;
  _chatGroup = *group;
  _refreshTimer = ChatLogic().ChatChannelManager().TickerRefreshTime();
  _heard.On(App().GetEventManager(), ChatController::ChatPollFailureEvent,
            {this, &ChatTickerHub::OnPollFailure});
  SetVisible(Settings().ChatEnabled && Settings().ChatFeedEnabled, false);
  ChatLogic().JoinChatGroup(_chatGroup, this);
}

void ChatTickerHub::Teardown() {
  if (std::exchange(_groupId, "").empty() || !OstrelApp::Instance()) return;
  ChatLogic().RemoveChannelListener(_chatGroup, this);
  _heard.End();
  _messageBuffer.clear();
  _position = 0;
  _displayTimer = 0;
}

void ChatTickerHub::SetVisible(bool visible, bool force) {
  if (force) return chatLineContainer->SetAlpha(visible);
  TweenAlpha::Begin(chatLineContainer->Owner(), fade, visible);
}

void ChatTickerHub::OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t newMessageIndex,
                                      int32_t newMessageCount) {
  const bool isFirst = _messageBuffer.empty();
  for (int32_t i = newMessageIndex; i < newMessageIndex + newMessageCount; ++i) {
    ChatMessage message = messages.at(static_cast<size_t>(i));
    if (!_messageBuffer.empty() && message.index <= _messageBuffer.back().index) continue;
    message.color = ChatLogic().GetChatRankColor(message.userID, _groupId == ChatGroup::Alliance);
    _messageBuffer.push_back(std::move(message));
  }
  if (isFirst) _position = FirstPosition();
}

// The message where it stopped last time, if that is among the last ten; otherwise the first of those.
size_t ChatTickerHub::FirstPosition() const {
  constexpr size_t most = 10;
  const size_t first = _messageBuffer.size() > most ? _messageBuffer.size() - most : 0;
  const int64_t stored =
      Json::ParseInteger(App().GetOptionsManager().GetStringSlow(StoredIndexKey(), "0"), 0, INT64_MAX)
          .value_or(0);
  const auto left = std::ranges::find(_messageBuffer, stored, &ChatMessage::index);
  return std::max(first,
                  left == _messageBuffer.end() ? first : static_cast<size_t>(left - _messageBuffer.begin()));
}

void ChatTickerHub::OnFrame() {
  if (_groupId.empty()) return;
  _displayTimer -= Clock::UnscaledFrameTime();
  if (_displayTimer <= 0 && _position < _messageBuffer.size()) {
    _displayTimer = Settings().ChatTickerDisplayTime;
    ShowNextLine();
  }
  // The server sends this time only after the player has joined the chat.
  _refreshTimer = std::min(_refreshTimer, ChatLogic().ChatChannelManager().TickerRefreshTime());
  _refreshTimer -= Clock::UnscaledFrameTime();
  if (_refreshTimer > 0 || App().GetOnlineTroubles().IsAskingToReconnect()) return;
  _refreshTimer = ChatLogic().ChatChannelManager().TickerRefreshTime();
  if (!ChatLogic().ChatChannelManager().TryGetChannel(_chatGroup.channelId))
    return ChatLogic().JoinChatGroup(_chatGroup, this);  // the reply to the last attempt was lost
  ChatLogic().Poll(_chatGroup, _messageBuffer.empty() ? 0 : _messageBuffer.back().index,
                   Settings().ChatHubRefreshMessageAmount);
}

void ChatTickerHub::ShowNextLine() {
  const ChatMessage& message = _messageBuffer[_position++];
  App().GetOptionsManager().SetStringSlow(StoredIndexKey(), std::to_string(message.index));
  chatLineContainer->Owner().SetActive(true);
  const size_t next = (_currentChatLine + 1) % chatLineBuffer.size();
  Label& line = *chatLineBuffer[next];
  int32_t letters = Settings().ChatTickerLineCharacterCount;
  do {  // until the text fits, with its dots
    line.SetText(ChatLineUtil::BuildChatLine(message, letters));
  } while (line.ShownFontSize() < static_cast<float>(line.FontSize()) && --letters > 3);
  TweenAlpha::Begin(chatLineBuffer[_currentChatLine]->Owner(), fade, 0);
  TweenAlpha::Begin(chatLineBuffer[next]->Owner(), fade, 1);
  _currentChatLine = next;
}

void ChatTickerHub::OnPollFailure(const std::string& error) {
  if (error.find("Not in Alliance") == error.npos) return;
  Teardown();
  chatLineContainer->Owner().SetActive(false);
  App().GetEventManager().QueueEvent(ChatController::ChatAllianceErrorEvent);
}
