#pragma once

#include <set>

#include "game/alliance/chat/ProfileChatService.h"
#include "game/cellar/Listening.h"
#include "game/net/session/ChatChannelManager.h"

class ChatManager;
class OstrelApp;

// A group of the chat: the public one, that of the arena, or that of the player's alliance.
struct ChatGroup {
  static constexpr const char* Global = "Global";
  static constexpr const char* PvP = "PvP";
  static constexpr const char* Alliance = "Alliance";

  std::string channelId;
  std::string groupId;
  std::string locale = "";  // the language of the group; "" for an alliance
  int32_t roomNumber = 0;

  static std::string GetChatChannelID(const std::string& groupId, const std::string& language,
                                      int32_t roomNumber);
};

// The chat for all screens. It knows the player's groups, and the ranks of their members. Replies are passed
// on as events, and messages go to the listeners of their channel.
class ChatController : public Tracked {
 public:
  static constexpr EventName<> LocaleChangedEvent{"LocaleChanged"};
  static constexpr EventName<> EnableChatEvent{"EnableChat"};
  static constexpr EventName<Json::Value> AllianceMissionReceivedRanksEvent{"AllianceMissionReceivedRanks"};
  // With the newest index, or with the server's error.
  static constexpr EventName<int64_t> ChatMessageSentEvent{"ChatMessageSentEvent"};
  static constexpr EventName<std::string> ChatMessageSendFailureEvent{"ChatMessageSendFailureEvent"};
  static constexpr EventName<int64_t> ChatPollSuccessEvent{"ChatPollSuccessEvent"};
  static constexpr EventName<std::string> ChatPollFailureEvent{"ChatPollFailureEvent"};
  // With the group's id, or the error.
  static constexpr EventName<std::string> ChatJoinedChannelEvent{"ChatJoinedChannelEvent"};
  static constexpr EventName<Json::Value> ChatJoinedChannelFailureEvent{"ChatJoinedChannelFailureEvent"};
  // The server says that the player is not in the alliance any more.
  static constexpr EventName<> ChatAllianceErrorEvent{"ChatAllianceErrorEvent"};

  void Setup(OstrelApp& app);
  void Teardown();

  // Empty for the alliance's group while the player has no alliance.
  std::optional<ChatGroup> TryGetChatGroup(const std::string& groupId) const;
  void SetRoom(const std::string& groupId, int32_t roomNumber);

  // Passes all messages to the listener: first those that are already known, and then new ones as they come.
  // Joining twice changes nothing.
  void JoinChatGroup(const ChatGroup& group, const Ref<IChatChannelListener>& listener);
  void RemoveChannelListener(const ChatGroup& group, IChatChannelListener* listener);
  void Poll(const ChatGroup& group, int64_t lastSeenIndex, int32_t maxMessagesToReturn);
  void SendMessage(const ChatGroup& group, const std::string& message, const std::string& language,
                   int64_t lastSeenIndex, Action<const Json::Value&> onError = {});
  void SetLanguage(const std::string& language, Action<const Json::Value&> onSuccess,
                   Action<const Json::Value&> onError);

  std::string GetChatRankColor(const std::string& userID, bool inAlliance) const;  // a color tag for labels
  ::ChatChannelManager& ChatChannelManager() { return _chatChannels; }

  std::string unsent;          // what the player was typing when the chat was closed
  std::string unsentAlliance;  // the alliance's channel that it was for; "" for other groups

  // --- settings of this device
  bool EnableChat() const;
  void SetEnableChat(bool enable);
  bool EnableFeedChat() const;
  bool EnableCombatFeedChat() const;

 private:
  ChatManager& Settings() const;
  void ReadRanks(const Json::Value& memberList);
  void LeaveOldAlliance();
  void ReportPollFailure(const Json::Value& error);

  Listening _heard;
  std::unique_ptr<ProfileChatService> _service;
  ::ChatChannelManager _chatChannels;
  std::set<std::pair<std::string, IChatChannelListener*>> _listeners;  // by channel, even before its reply
  std::string _allianceChannel;                                        // the one that was joined
  std::map<std::string, int32_t> _rooms;                               // by group
  std::map<std::string, int32_t> _userRanks;  // members of the alliance, by AllianceRank
};
