#pragma once

#include "game/profile/Profile.h"
#include "json/OrderedMap.h"

// The player's chat settings on the server.
class ChatManager {
 public:
  static constexpr const char* ChatControllerServer = "ChatController";

  explicit ChatManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& data);
  void Teardown() { _mutedUsers.clear(); }

  const std::string& ChatLanguage() const { return _chatLanguage; }
  bool IsChatProfileEnable() const { return _isChatProfileEnable; }  // for this account

  // The reply contains the player's new settings.
  void SetChatLanguage(const std::string& chatLanguage, Profile::OnReply onSuccess, Profile::OnReply onError);

  // --- used only by tests so far
  const Json::OrderedMap<std::string>& MutedUsers() const { return _mutedUsers; }
  void MuteUser(const std::string& userID, Profile::OnReply onSuccess, Profile::OnReply onError);
  void UnmuteUser(const std::string& userID, Profile::OnReply onSuccess, Profile::OnReply onError);

 private:
  Profile& _profile;
  Json::OrderedMap<std::string> _mutedUsers;
  std::string _chatLanguage;
  bool _isChatProfileEnable = false;
};
