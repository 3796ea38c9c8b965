#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// A service for chat. All operations return at once, and call one of their callbacks later.
class IChatServiceProvider : public Tracked {
 public:
  using Reply = Action<Json::Value>;

  virtual void Subscribe(const std::string& channelID, Reply onSuccess, Reply onError) = 0;
  virtual void Unsubscribe(const std::string& channelID, Reply onSuccess, Reply onError) = 0;
  virtual void Send(const std::string& channelID, const std::string& msg, const std::string& language,
                    int64_t lastSeenIndex, Reply onSuccess, Reply onError) = 0;
  virtual void Poll(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn,
                    Reply onSuccess, Reply onError) = 0;
  virtual void PollWithRanks(const std::string& channelID, int64_t lastSeenIndex, int32_t maxMessagesToReturn,
                             Reply onSuccess, Reply onError) = 0;
  virtual void List(Reply onSuccess, Reply onError) = 0;
  virtual void Subscriptions(Reply onSuccess, Reply onError) = 0;
  virtual void RequestRealtime(const std::string& channelID, Reply onSuccess, Reply onError) = 0;
};
