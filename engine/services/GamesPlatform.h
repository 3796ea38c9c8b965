#pragma once

#include "engine/base/Action.h"

// The platform on which players have one identity for all their games. The built-in version has a single
// player, whose sign-in succeeds unless SetAccepting says otherwise.
class GamesPlatform {
 public:
  static std::string_view Name() { return "Ostrel Games"; }
  static void Activate();
  static void SetDebugLog(bool on);

  // Answers in a later frame whether the player is signed in now.
  static void Authenticate(Action<bool> done);
  static void SignOut();
  static bool Authenticated();
  static std::string UserId();  // both "" while signed out
  static std::string UserName();

  struct Achievement {
    std::string id;
    bool completed = false;
  };
  // Loads these achievements in a later frame, if the player is signed in. Progress is kept on the device.
  static void LoadAchievements(const std::vector<std::string>& ids,
                               Action<const std::vector<Achievement>&> loaded);
  static void ReportProgress(const std::string& id, double percent, Action<bool> reported);

  static void SetAccepting(bool accepting);  // whether the next sign-in succeeds
};
