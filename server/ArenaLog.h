#pragma once

#include "server/Controller.h"

// What others have done to a player in the arena. Now and then a rival of the server attacks him, too.
struct ArenaLog {
  // The points are the defender's.
  static void Write(const Call& call, const std::string& event, std::string_view defender,
                    const Json::Value& attacker, bool lost, int64_t points, int64_t time);
  static void LetRivalsAttack(const Call& call, const std::string& event);

  static Json::Value Of(const Call& call, const std::string& event);       // the player's, the oldest first
  static Json::Value Attack(const Call& call, const std::string& battle);  // an entry of it; null if none
};
