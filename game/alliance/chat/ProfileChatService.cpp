#include "game/alliance/chat/ProfileChatService.h"

#include "game/alliance/chat/ChatManager.h"

namespace {

Json::Value ChannelOf(const std::string& channelID) {
  return Json::Value::Object({{"channelId", channelID}});
}

Json::Value News(const std::string& channelID, int64_t lastSeenIndex, int32_t most) {
  return Json::Value::Object(
      {{"channelId", channelID}, {"lastSeenIndex", lastSeenIndex}, {"numToReturn", most}});
}

}  // namespace

void ProfileChatService::Transact(const char* action, const Json::Value& body, const Reply& onSuccess,
                                  const Reply& onError) {
  _profile.SendProfileTransaction(ChatManager::ChatControllerServer, action, body,
                                  {this, [onSuccess](const Json::Value& result) { onSuccess(result); }},
                                  {this, [onError](const Json::Value& error) { onError(error); }}, false);
}

void ProfileChatService::Subscribe(const std::string& channelID, Reply onSuccess, Reply onError) {
  Transact("Subscribe", ChannelOf(channelID), onSuccess, onError);
}

void ProfileChatService::Unsubscribe(const std::string& channelID, Reply onSuccess, Reply onError) {
  Transact("Unsubscribe", ChannelOf(channelID), onSuccess, onError);
}

void ProfileChatService::Send(const std::string& channelID, const std::string& msg,
                              const std::string& language, int64_t lastSeenIndex, Reply onSuccess,
                              Reply onError) {
  Transact("Send",
           Json::Value::Object({{"channelId", channelID},
                                {"message", msg},
                                {"language", language},
                                {"lastSeenIndex", lastSeenIndex}}),
           onSuccess, onError);
}

void ProfileChatService::Poll(const std::string& channelID, int64_t lastSeenIndex,
                              int32_t maxMessagesToReturn, Reply onSuccess, Reply onError) {
  Transact("Poll", News(channelID, lastSeenIndex, maxMessagesToReturn), onSuccess, onError);
}

void ProfileChatService::PollWithRanks(const std::string& channelID, int64_t lastSeenIndex,
                                       int32_t maxMessagesToReturn, Reply onSuccess, Reply onError) {
  Transact("PollWithRanks", News(channelID, lastSeenIndex, maxMessagesToReturn), onSuccess, onError);
}

void ProfileChatService::List(Reply onSuccess, Reply onError) {
  Transact("List", {}, onSuccess, onError);
}

void ProfileChatService::Subscriptions(Reply onSuccess, Reply onError) {
  Transact("Subscriptions", {}, onSuccess, onError);
}

void ProfileChatService::RequestRealtime(const std::string& channelID, Reply onSuccess, Reply onError) {
  Transact("RequestRealtime", ChannelOf(channelID), onSuccess, onError);
}
