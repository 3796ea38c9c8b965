#pragma once

#include "game/net/session/IChatServiceProvider.h"

class Profile;

// Sends the requests of the chat as transactions of the player's profile.
class ProfileChatService final : public IChatServiceProvider {
 public:
  explicit ProfileChatService(Profile& profile) : _profile(profile) {}

  void Subscribe(const std::string& channelID, Reply onSuccess, Reply onError) override;
  void Unsubscribe(const std::string& channelID, Reply onSuccess, Reply onError) override;
  void Send(const std::string& channelID, const std::string& msg, const std::string& language,
            int64_t lastSeenIndex, Reply onSuccess, Reply onError) override;
  void Poll(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn, Reply onSuccess,
            Reply onError) override;
  void PollWithRanks(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn,
                     Reply onSuccess, Reply onError) override;
  void List(Reply onSuccess, Reply onError) override;
  void Subscriptions(Reply onSuccess, Reply onError) override;
  void RequestRealtime(const std::string& channelID, Reply onSuccess, Reply onError) override;

 private:
  void Transact(const char* action, const Json::Value& body, const Reply& onSuccess, const Reply& onError);

  Profile& _profile;
};
