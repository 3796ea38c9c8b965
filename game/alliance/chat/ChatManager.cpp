#include "game/alliance/chat/ChatManager.h"

#include "game/profile/ProfilePart.h"

static const ProfilePart<ChatManager> part(
    {.make = [](Profile& profile) { return std::make_unique<ChatManager>(profile); },
     .load = [](ChatManager& chat, Profile&, const Json::Value& user) { chat.Load(user["Chat"]); },
     .tearDown = &ChatManager::Teardown});

ChatManager& Profile::ChatManager() {
  return part.Of(*this);
}

void ChatManager::Load(const Json::Value& data) {
  if (data.IsNull()) return;
  if (const Json::Value muted = data["MutedUsers"]; !muted.IsNull()) {
    _mutedUsers.clear();
    for (const auto& [user, text] : muted.Members()) _mutedUsers[std::string(user)] = text.Text();
  }
  _chatLanguage = data["Language"].IsNull() ? "English" : data["Language"].Text();
  _isChatProfileEnable = data["ChatEnableForQA"].AsBoolean();
}

void ChatManager::SetChatLanguage(const std::string& chatLanguage, Profile::OnReply onSuccess,
                                  Profile::OnReply onError) {
  _profile.SendProfileTransaction(ChatControllerServer, "SetChatLanguage",
                                  Json::Value::Object({{"chatLanguage", chatLanguage}}), std::move(onSuccess),
                                  std::move(onError), true);
}

void ChatManager::MuteUser(const std::string& userID, Profile::OnReply onSuccess, Profile::OnReply onError) {
  _profile.SendProfileTransaction(ChatControllerServer, "Mute",
                                  Json::Value::Object({{"mutedUserID", userID}}), std::move(onSuccess),
                                  std::move(onError), false);
}

void ChatManager::UnmuteUser(const std::string& userID, Profile::OnReply onSuccess,
                             Profile::OnReply onError) {
  _profile.SendProfileTransaction(ChatControllerServer, "Unmute",
                                  Json::Value::Object({{"mutedUserID", userID}}), std::move(onSuccess),
                                  std::move(onError), false);
}
