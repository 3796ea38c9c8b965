#pragma once

#include "engine/base/Action.h"

// The platform on which players have one identity for all their games. The device brings its own, with a
// single player who is let in when they ask.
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

  static void SetAccepting(bool accepting);  // whether the next sign-in succeeds
};
