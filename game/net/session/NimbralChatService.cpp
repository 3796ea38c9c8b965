#include "game/net/session/NimbralChatService.h"

#include "game/net/session/NetworkManager.h"

void NimbralChatService::Request(const std::string& path, const Json::Value& body, Reply onSuccess,
                                 Reply onError) {
  _networkManager.SendRequest(
      NimbralServices::Chat, path, body,
      [onSuccess](NimbralHTTPCode, const std::string&, const Json::Value& reply) { onSuccess(reply); },
      [onError](NimbralHTTPCode, const std::string& error) { onError(error); }, false);
}

void NimbralChatService::Subscribe(const std::string& channelID, Reply onSuccess, Reply onError) {
  Request("subscribe", Json::Value::Object({{"channel", channelID}}), onSuccess, onError);
}

void NimbralChatService::Unsubscribe(const std::string& channelID, Reply onSuccess, Reply onError) {
  Request("unsubscribe", Json::Value::Object({{"channel", channelID}}), onSuccess, onError);
}

void NimbralChatService::Send(const std::string& channelID, const std::string& msg,
                              const std::string& language, int64_t, Reply onSuccess, Reply onError) {
  const Json::Value body =
      Json::Value::Object({{"channel", channelID}, {"msg", msg}, {"language", language}});
  Request("send", body, onSuccess, onError);
}

void NimbralChatService::Poll(const std::string& channelID, int64_t lastSeenIndex, int32_t, Reply onSuccess,
                              Reply onError) {
  Request("poll", Json::Value::Object({{"channel", channelID}, {"lastSeenIndex", lastSeenIndex}}), onSuccess,
          onError);
}

void NimbralChatService::PollWithRanks(const std::string& channelID, int64_t lastSeenIndex,
                                       int32_t maxMessagesToReturn, Reply onSuccess, Reply onError) {
  Poll(channelID, lastSeenIndex, maxMessagesToReturn, onSuccess, onError);
}

void NimbralChatService::List(Reply onSuccess, Reply onError) {
  Request("list", Json::Value::Object(), onSuccess, onError);
}

void NimbralChatService::Subscriptions(Reply onSuccess, Reply onError) {
  Request("subscriptions", Json::Value::Object(), onSuccess, onError);
}

void NimbralChatService::RequestRealtime(const std::string& channelID, Reply onSuccess, Reply onError) {
  Request("rt", Json::Value::Object({{"channel", channelID}}), onSuccess, onError);
}
