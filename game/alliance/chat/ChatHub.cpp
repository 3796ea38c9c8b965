#include "game/alliance/chat/ChatHub.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/device/Device.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/TextInput.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/chat/ChatLanguageHub.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/profile/Profile.h"
#include "game/system/OnlineTroubles.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "json/Text.h"

static const Json::Registered<ChatHub> registered;

using namespace AllianceScreens;

namespace {

constexpr std::array<const char*, 3> groups = {ChatGroup::Global, ChatGroup::PvP, ChatGroup::Alliance};

ChatController& Chat() {
  return App().GetChatController();
}

const ChatSettings& Config() {
  return App().GetChatConfigManager().Settings();
}

}  // namespace

void ChatHub::Describe(Type<ChatHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(ChatHub, chatScrollView, chatTable, tabs, currentRoomLabel, emptyLabel, roomSelector, chatInput,
              sendButton, roomInput);
  type.Operation("OnChatSubmit", &ChatHub::OnChatSubmit);
  type.Operation("OnChatRoomChanged", &ChatHub::OnChatRoomChanged);
  type.Operation("OnLanguageClicked", &ChatHub::OnLanguageClicked);
}

void ChatHub::Setup(const std::string& startingGroupID, Action<> onBack) {
  _onBack = std::move(onBack);
  chatInput->characterLimit = Config().ChatHubLineCharacterCount;
  chatInput->SetDefaultText(T("tf_chat_hub_input_label"));
  // A text that was meant for one alliance must not be sent to anybody else.
  const std::optional<ChatGroup> alliance = Chat().TryGetChatGroup(ChatGroup::Alliance);
  const std::string& readers = Chat().unsentAlliance;
  if (readers.empty() || (alliance && alliance->channelId == readers)) chatInput->SetValue(Chat().unsent);
  roomInput->SetDefaultText(T("chat_room_number"));
  chatTable->order = ChildOrder::Custom;
  chatTable->before = [](const Object& a, const Object& b) {
    return a.Get<ChatLineHub>()->MessageIndex() > b.Get<ChatLineHub>()->MessageIndex();
  };
  Listen();
  tabs->Setup(static_cast<int32_t>(groups.size()),
              {this, [this](int32_t index) { ShowGroup(groups.at(static_cast<size_t>(index))); }});
  ShowGroup(startingGroupID);
}

void ChatHub::Listen() {
  EventManager& events = App().GetEventManager();
  _heard.On(events, ChatController::ChatMessageSentEvent, {this, &ChatHub::WaitForNextPoll});
  _heard.On(events, ChatController::ChatPollSuccessEvent, {this, &ChatHub::WaitForNextPoll});
  _heard.On(events, ChatController::ChatPollFailureEvent, {this, &ChatHub::HandlePollFailure});
  _heard.On(events, ChatController::ChatJoinedChannelFailureEvent,
            {this, [this](const Json::Value& error) { HandlePollFailure(error["error"].Text()); }});
  _heard.On(events, ChatController::LocaleChangedEvent, {this, &ChatHub::Join});
}

void ChatHub::Teardown() {
  Chat().unsent = chatInput->Value();
  Chat().unsentAlliance = _currentGroupID == ChatGroup::Alliance ? _joinedChannel : "";
  Leave();
  _heard.End();
}

// --- groups

std::optional<ChatGroup> ChatHub::Group() const {
  return Chat().TryGetChatGroup(_currentGroupID);
}

void ChatHub::ShowGroup(const std::string& groupID) {
  if (groupID == _currentGroupID) return;
  _currentGroupID = groupID;
  tabs->Select(static_cast<int32_t>(std::ranges::find(groups, groupID) - groups.begin()));
  roomSelector->SetActive(groupID != ChatGroup::Alliance);
  Join();
}

void ChatHub::Join() {
  Leave();
  ClearLines();
  const std::optional<ChatGroup> group = Group();
  SetShown(chatInput, group.has_value());
  sendButton->SetActive(group.has_value());
  emptyLabel->SetText(T(group ? "chat_empty" : "chat_no_alliance"));
  if (!group) return;
  if (!group->locale.empty()) {
    currentRoomLabel->SetText(T("chat_room", {{"language", T(Json::AsciiLower(group->locale))},
                                              {"room", std::to_string(group->roomNumber)}}));
  }
  _joinedChannel = group->channelId;
  WaitForNextPoll();
  Chat().JoinChatGroup(*group, this);
}

void ChatHub::Leave() {
  if (!_joinedChannel.empty())
    Chat().RemoveChannelListener({.channelId = std::exchange(_joinedChannel, "")}, this);
}

void ChatHub::OnChatRoomChanged() {
  const auto number = Json::ParseInteger(roomInput->Value(), INT32_MIN, INT32_MAX);
  if (!number) return;
  roomInput->SetValue("");
  roomInput->SetSelected(false);
  const auto room = static_cast<int32_t>(*number);
  const auto known = App().GetChatConfigManager().TryGetRoomNumberRanges(_currentGroupID);
  const auto range = known.value_or(ChatConfigManager::Rooms());
  if (room < range.lowest || room > range.highest) {
    return Notice("tf_chat_error_title",
                  T("tf_chat_error_invalid_room_number_desc",
                    {{"lowest", std::to_string(range.lowest)}, {"highest", std::to_string(range.highest)}}),
                  "tf_okay");
  }
  const std::optional<ChatGroup> group = Group();
  if (!group || group->roomNumber == room) return;
  Chat().SetRoom(_currentGroupID, room);
  Join();
}

void ChatHub::OnLanguageClicked() {
  ChatLanguageHub::Show(PopupImportance::Notification, {});
}

// --- lines

void ChatHub::ClearLines() {
  for (const Ref<ChatLineHub>& line : std::exchange(_chatLines, {}))
    Object::Destroy(Ref<Object>(&line->Owner()));
  _nextLine = 0;
  _lastSeenIndex = 0;
  SetShown(emptyLabel, true);
}

void ChatHub::AddChatLine(const ChatMessage& message) {
  const auto most = static_cast<size_t>(std::max<int32_t>(Config().ChatHubMaxLines, 1));
  if (_chatLines.size() < most) _chatLines.push_back(AddRow<ChatLineHub>("ChatLineUI", chatTable));
  _chatLines.at(_nextLine)->Setup(message);
  _nextLine = (_nextLine + 1) % most;
}

void ChatHub::OnMessageReceived(const std::vector<ChatMessage>& messages, int32_t newMessageIndex,
                                int32_t newMessageCount) {
  const auto isThere = [this](int64_t index) {
    return std::ranges::any_of(_chatLines, [&](const auto& line) { return line->MessageIndex() == index; });
  };
  // If the player has scrolled back by more than two lines, the lines stay in place until the player writes.
  constexpr float twoLines = 120;
  const auto newest = std::ranges::max_element(_chatLines, {}, &ChatLineHub::MessageIndex);
  const Ref<Object> kept = newest == _chatLines.end() ? nullptr : &(*newest)->Owner();
  const Vec3 place = kept ? kept->Position() : Vec3(0);
  bool isReading = kept && !chatScrollView->UsedPanel()->Shows(chatTable->Owner().ToWorld({0, -twoLines, 0}));
  for (int32_t i = newMessageIndex; i < newMessageIndex + newMessageCount; ++i) {
    ChatMessage message = messages.at(static_cast<size_t>(i));
    if (isThere(message.index)) continue;
    message.color = Chat().GetChatRankColor(message.userID, _currentGroupID == ChatGroup::Alliance);
    _lastSeenIndex = std::max(_lastSeenIndex, message.index);
    if (message.userID == App().GetProfile().GetID()) isReading = false;
    AddChatLine(message);
  }
  SetShown(emptyLabel, _chatLines.empty());
  chatTable->Reposition();
  if (!isReading) return chatScrollView->ShowStart();
  chatScrollView->DisableSpring();
  chatScrollView->MoveAbsolute(place - kept->Position());
  chatScrollView->RestrictWithinBounds(true);  // the oldest line may be gone
}

void ChatHub::WaitForNextPoll() {
  _timeLeft = Chat().ChatChannelManager().ChatRoomRefreshTime();
}

void ChatHub::OnFrame() {
  for (const Ref<ChatLineHub>& line : _chatLines) line->UpdateChatTimestamp();
  _timeLeft -= Clock::UnscaledFrameTime();
  // Without a connection, each of these requests would be kept, and all of them sent again later.
  if (_timeLeft >= 0 || App().GetOnlineTroubles().IsAskingToReconnect()) return;
  const std::optional<ChatGroup> group = Group();
  const bool isOpen = group && Chat().ChatChannelManager().TryGetChannel(group->channelId);
  // The reply to the last attempt was lost.
  if (group && !isOpen) Join();
  _timeLeft = 4 * Chat().ChatChannelManager().ChatRoomRefreshTime();  // in case no reply comes
  if (isOpen) Chat().Poll(*group, _lastSeenIndex, Config().ChatHubRefreshMessageAmount);
}

// --- writing

// The field is emptied at once. If the server refuses the message, its text is put back.
void ChatHub::OnChatSubmit() {
  const std::optional<ChatGroup> group = Group();
  const std::string line = chatInput->Value();
  if (!group || Culture::IsBlank(line)) return;
  chatInput->SetValue("");
  const auto refused = [this, line](const Json::Value& error) { TakeBack(line, error); };
  Chat().SendMessage(*group, line, Device::Language(), _lastSeenIndex, {this, refused});
  UISoundManager::Play(Config().ChatSendSound);
}

void ChatHub::TakeBack(const std::string& line, const Json::Value& error) {
  if (App().GetOnlineTroubles().IsSentAgain(error)) return;
  const std::string typed = chatInput->Value();  // in the meantime
  chatInput->SetValue(typed.empty() ? line : line + " " + typed);
  const std::string reason = error["error"].Text();
  reason == "Not in Alliance" ? HandlePollFailure(reason) : RequestFailed(reason);
}

void ChatHub::HandlePollFailure(const std::string& error) {
  WaitForNextPoll();
  if (_errored) return;
  if (error.find("Not in Alliance") != error.npos) {
    _errored = true;
    App().GetEventManager().QueueEvent(ChatController::ChatAllianceErrorEvent);
  } else if (error.find("ChatService is Down") != error.npos) {
    _errored = true;
    const auto close = [onBack = _onBack](PopupBehaviour& popup) {
      popup.Close();
      onBack();
    };
    Helpers::QueueConfirmPopup({.title = T("tf_chat_server_disabled_title"),
                                .body = T("tf_chat_server_disabled_body"),
                                .okButton = T("tf_chat_server_disabled_okay"),
                                .onOk = close,
                                .hasXButton = false,
                                .hasCancelButton = false});
  }
}
