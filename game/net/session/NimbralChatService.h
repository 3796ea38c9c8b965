#pragma once

#include "game/net/session/IChatServiceProvider.h"

class NetworkManager;

// Uses the online services' own chat. The game itself uses the chat that sends profile transactions.
class NimbralChatService final : public IChatServiceProvider {
 public:
  explicit NimbralChatService(NetworkManager& networkManager) : _networkManager(networkManager) {}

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
  void Request(const std::string& path, const Json::Value& body, Reply onSuccess, Reply onError);

  NetworkManager& _networkManager;
};
