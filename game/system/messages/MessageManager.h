#pragma once

#include "engine/base/Tracked.h"
#include "game/system/messages/BaseMessage.h"

class Profile;

// Messages to the player from other players and from the world. Every load of the profile replaces them.
class MessageManager final : public Tracked {
 public:
  using Message = std::shared_ptr<BaseMessage>;
  static constexpr const char* ServerMessageController = "MessageController";

  explicit MessageManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& messages);
  void Teardown() { _messages.clear(); }

  const std::vector<Message>& Messages() const { return _messages; }
  Message GetMessage(std::string_view id) const;  // null if there is none
  void SendMessageTest(const std::string& toUserId, const std::string& messageType,
                       const Json::Value& messageData);

  // --- used only by tests so far
  int32_t GetSeenCount(bool seen) const;
  void MarkSeenByTime();
  void DeleteMessage(std::string id);  // a copy: it may be the message's own

 private:
  Profile& _profile;
  std::vector<Message> _messages;
  int64_t _lastCheckedTime = 0;
};
