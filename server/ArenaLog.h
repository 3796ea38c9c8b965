#pragma once

#include "server/Controller.h"

// The attacks on a player in the arena. Now and then a rival of the server attacks, too.
struct ArenaLog {
  // `points` is what the defender gains or loses.
  static void Write(const Call& call, const std::string& event, std::string_view defender,
                    const Json::Value& attacker, bool lost, int64_t points, int64_t time);
  static void LetRivalsAttack(const Call& call, const std::string& event);

  static Json::Value Of(const Call& call, const std::string& event);       // the player's log, oldest first
  static Json::Value Attack(const Call& call, const std::string& battle);  // an entry of it, or null
};
