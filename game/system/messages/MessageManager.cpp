#include "game/system/messages/MessageManager.h"

#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/profile/ProfilePart.h"
#include "game/system/messages/MessageTemplateManager.h"

static const ProfilePart<MessageManager> part(
    {.make = [](Profile& profile) { return std::make_unique<MessageManager>(profile); },
     .load = [](MessageManager& messages, Profile&,
                const Json::Value& user) { messages.Load(user["MessageData"]); },
     .tearDown = &MessageManager::Teardown});

MessageManager& Profile::MessageManager() {
  return part.Of(*this);
}

void MessageManager::Load(const Json::Value& messages) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (messages.IsNull() || !app) return;
  _messages.clear();
  for (const Json::Value& message : messages.Elements())
    _messages.push_back(app->GetMessageTemplateManager().GenereateMessage(message));
}

MessageManager::Message MessageManager::GetMessage(std::string_view id) const {
  const auto found = std::ranges::find(_messages, id, &BaseMessage::ID);
  return found == _messages.end() ? nullptr : *found;
}

int32_t MessageManager::GetSeenCount(bool seen) const {
  return static_cast<int32_t>(std::ranges::count(_messages, seen, &BaseMessage::Seen));
}

void MessageManager::MarkSeenByTime() {
  for (const Message& message : _messages) message->Seen = true;
  _profile.SendProfileTransaction(
      ServerMessageController, "MarkSeenByTime",
      Json::Value::Object({{"timestamp", std::exchange(_lastCheckedTime, ServerTime::Now)}}), {},
      WhenRefused::Note());
}

void MessageManager::DeleteMessage(std::string id) {
  if (!std::erase(_messages, GetMessage(id))) return;
  _profile.SendProfileTransaction(ServerMessageController, "DeleteMessage", Json::Value::Object({{"id", id}}),
                                  {}, WhenRefused::Note());
}

void MessageManager::SendMessageTest(const std::string& toUserId, const std::string& messageType,
                                     const Json::Value& messageData) {
  _profile.SendProfileTransaction(
      ServerMessageController, "SendMessageTest",
      Json::Value::Object({{"toUser", toUserId}, {"messageType", messageType}, {"messageData", messageData}}),
      {}, WhenRefused::Note());
}
