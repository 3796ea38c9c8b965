#include "game/alliance/chat/ChatController.h"

#include "game/alliance/AllianceController.h"
#include "game/alliance/chat/ChatManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "json/Converter.h"

static const Managed<ChatController> managed({.setUp = &ChatController::Setup,
                                              .tearDown = &ChatController::Teardown});

ChatController& OstrelApp::GetChatController() const {
  return managed.Of(*this);
}

namespace {

constexpr int32_t messagesOnJoining = 100;

}  // namespace

std::string ChatGroup::GetChatChannelID(const std::string& groupId, const std::string& language,
                                        int32_t roomNumber) {
  return groupId + "_" + language + "_" + std::to_string(roomNumber);
}

void ChatController::Setup(OstrelApp& app) {
  unsent.clear();  // this may be another player now
  _service = std::make_unique<ProfileChatService>(app.GetProfile());
  _chatChannels.Setup(app.GetNimbralNet(), *_service);
  EventManager& events = app.GetEventManager();
  _heard.On(events, AllianceMissionReceivedRanksEvent, {this, &ChatController::ReadRanks});
  _heard.On(events, AllianceController::OnGetAllianceHubInfo,
            {this, [this](const Json::Value& info) { ReadRanks(info["memberList"]); }});
  _heard.On(events, AllianceCacheProfile::AllianceIDCacheProfileUpdatedEvent,
            {this, &ChatController::LeaveOldAlliance});
}

void ChatController::Teardown() {
  _chatChannels.Teardown();
  _userRanks.clear();
  _listeners.clear();
  _allianceChannel.clear();
  _heard.End();
}

ChatManager& ChatController::Settings() const {
  return App().GetProfile().ChatManager();
}

// --- groups

std::optional<ChatGroup> ChatController::TryGetChatGroup(const std::string& groupId) const {
  if (groupId == ChatGroup::Alliance) {
    const AllianceCacheProfile& alliance = App().GetAllianceController().GetAllianceCacheProfile();
    if (!alliance.IsInAlliance() || alliance.AllianceID().empty()) return std::nullopt;
    return ChatGroup{.channelId = alliance.AllianceID(), .groupId = groupId};
  }
  const auto room = _rooms.find(groupId);
  ChatGroup group{.groupId = groupId,
                  .locale = Settings().ChatLanguage(),
                  .roomNumber = room == _rooms.end() ? 0 : room->second};
  group.channelId = ChatGroup::GetChatChannelID(groupId, group.locale, group.roomNumber);
  return group;
}

void ChatController::SetRoom(const std::string& groupId, int32_t roomNumber) {
  _rooms[groupId] = roomNumber;
}

void ChatController::LeaveOldAlliance() {
  const std::optional<ChatGroup> now = TryGetChatGroup(ChatGroup::Alliance);
  if (_allianceChannel.empty() || (now && now->channelId == _allianceChannel)) return;
  _userRanks.clear();
  _chatChannels.Unsubscribe(std::exchange(_allianceChannel, ""), {}, {});
}

void ChatController::ReadRanks(const Json::Value& memberList) {
  for (const Json::Value member : memberList.Elements()) {
    _userRanks[member["id"].Text()] =
        static_cast<int32_t>(Json::Converter::AsEnum<AllianceRank>(member["rank"]));
  }
}

std::string ChatController::GetChatRankColor(const std::string& userID, bool inAlliance) const {
  constexpr const char *own = "[1EFF00]", *others = "[0070DD]", *unknown = "[808080]";
  if (userID == App().GetProfile().GetID()) return own;
  if (!inAlliance) return others;
  const auto rank = _userRanks.find(userID);
  return rank == _userRanks.end() ? unknown : UIAnimationUtils::AllianceRankToColor.at(rank->second);
}

// --- messages

void ChatController::JoinChatGroup(const ChatGroup& group, const Ref<IChatChannelListener>& listener) {
  EventManager& events = App().GetEventManager();
  const auto joined = [this, &events, groupId = group.groupId](int64_t lastSeenIndex) {
    events.TriggerEvent(ChatJoinedChannelEvent, groupId);
    events.TriggerEvent(ChatPollSuccessEvent, lastSeenIndex);
  };
  if (group.groupId == ChatGroup::Alliance) _allianceChannel = group.channelId;
  const std::pair<std::string, IChatChannelListener*> place(group.channelId, listener.Get());
  _listeners.insert(place);

  if (_chatChannels.TryGetChannel(group.channelId)) {
    _chatChannels.RemoveChatListener(group.channelId, listener.Get());
    _chatChannels.AddChatListener(group.channelId, listener);
    _chatChannels.FillChatChannelBuffer(group.channelId);
    // In other groups everybody is a plain member, even the leader of an alliance.
    const bool hasRanks = group.groupId == ChatGroup::Alliance;
    const auto polled = [this, joined, hasRanks](const Json::Value& memberList, int64_t lastSeenIndex) {
      if (hasRanks) ReadRanks(memberList);
      joined(lastSeenIndex);
    };
    return _chatChannels.PollWithRanks(group.channelId, 0, messagesOnJoining, {this, polled},
                                       {this, &ChatController::ReportPollFailure});
  }
  // If the listener has moved to another channel by now, it must not get the messages of this one.
  const auto opened = [this, joined, place, listener](const std::string& channelId, int64_t lastSeenIndex) {
    if (!_listeners.contains(place)) return;
    _chatChannels.RemoveChatListener(channelId, place.second);
    _chatChannels.AddChatListener(channelId, listener);
    _chatChannels.FillChatChannelBuffer(channelId);
    joined(lastSeenIndex);
  };
  const auto failed = [&events](const Json::Value& error) {
    events.TriggerEvent(ChatJoinedChannelFailureEvent, error);
  };
  _chatChannels.OpenChat(group.channelId, nullptr, {this, opened}, {this, failed});
}

void ChatController::RemoveChannelListener(const ChatGroup& group, IChatChannelListener* listener) {
  _listeners.erase({group.channelId, listener});
  _chatChannels.RemoveChatListener(group.channelId, listener);
}

void ChatController::ReportPollFailure(const Json::Value& error) {
  App().GetEventManager().TriggerEvent(ChatPollFailureEvent, error["error"].Text());
}

void ChatController::Poll(const ChatGroup& group, int64_t lastSeenIndex, int32_t maxMessagesToReturn) {
  const auto polled = [this](int64_t newest) {
    App().GetEventManager().TriggerEvent(ChatPollSuccessEvent, newest);
  };
  _chatChannels.Poll(group.channelId, lastSeenIndex, maxMessagesToReturn, {this, polled},
                     {this, &ChatController::ReportPollFailure});
}

void ChatController::SendMessage(const ChatGroup& group, const std::string& message,
                                 const std::string& language, int64_t lastSeenIndex,
                                 Action<const Json::Value&> onError) {
  const auto sent = [this](int64_t newest) {
    App().GetEventManager().TriggerEvent(ChatMessageSentEvent, newest);
  };
  const auto failed = [this, onError](const Json::Value& error) {
    App().GetEventManager().TriggerEvent(ChatMessageSendFailureEvent, error["error"].Text());
    onError(error);
  };
  _chatChannels.Send(group.channelId, message, language, lastSeenIndex, {this, sent}, {this, failed});
}

// Each language has its own rooms. The player goes on in the room with the same number.
void ChatController::SetLanguage(const std::string& language, Action<const Json::Value&> onSuccess,
                                 Action<const Json::Value&> onError) {
  const auto changed = [this, onSuccess](const Json::Value& result) {
    onSuccess(result);
    App().GetEventManager().TriggerEvent(LocaleChangedEvent);
  };
  Settings().SetChatLanguage(language, {this, changed}, onError);
}

// --- settings of this device

bool ChatController::EnableChat() const {
  return App().GetOptionsManager().GetBool(OptionsManager::ChatKey, true);
}

void ChatController::SetEnableChat(bool enable) {
  App().GetOptionsManager().SetBool(OptionsManager::ChatKey, enable);
  App().GetEventManager().TriggerEvent(EnableChatEvent);
}

bool ChatController::EnableFeedChat() const {
  return App().GetOptionsManager().GetBool(OptionsManager::ChatFeedKey, true);
}

bool ChatController::EnableCombatFeedChat() const {
  return App().GetOptionsManager().GetBool(OptionsManager::ChatCombatFeedKey, true);
}
