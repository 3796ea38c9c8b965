#pragma once

#include "engine/base/Action.h"

// Forums and posts of players, in a window over the game. The built-in version has members, but no window. It
// is only enabled by tests.
class Community {
 public:
  struct User {
    std::string userId, loginType, nickname;
  };
  struct Failure {
    int32_t code = 0;
    std::string description;
  };
  struct Listener {
    Action<bool> onAvailable, onActivity;  // whether it can be used; whether there is something new
    Action<> onSoundStart, onSoundStop, onAppeared, onDisappeared;
    Action<const std::string&> onDeepLink;
    Action<bool> onLoginChanged;
  };

  static void SetListener(Listener listener);
  static void Start(const std::string& key, const std::string& secret);
  static void SetNotifications(bool on);
  static void SetLanguage(const std::string& language, const std::string& fallback);
  static bool IsEnabled();
  static bool IsLoggedIn();
  // Answers in a later frame, with the user or the failure.
  static void Login(const std::string& gameUser, Action<const User*, const Failure&> answer);
  static void SetNickname(const std::string& nickname, Action<bool> answer);
  static void Show();
  static void Dismiss();

  // --- for tests: what the service does by itself
  static void SetEnabled(bool enabled);
  static Listener& Listening();
};
