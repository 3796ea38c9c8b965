#pragma once

#include "server/Player.h"

// The messages waiting for a player. They come from the content's "Letters": each is sent once, when the
// player has reached its "level", and is kept for its number of "days", or forever.
struct Inbox {
  // The numbers are those that the client expects.
  enum class Code {
    Success = -1,
    InvalidMessage = 1,
    MessageExpired = 2,
    NoRewards = 3,
    MessageNotClaimable = 5
  };

  // Sends a message, unless one with this id was sent before. It is kept for this many days; 0 means forever.
  static void Send(const Player& player, std::string_view id, const Json::Value& message, int64_t days);

  // By id, newest first, without expired ones. A limit below 1 means no limit.
  static Json::Value Messages(const Player& player, int32_t limit);
  static Code Claim(Player& player, std::string_view id);
  static void SetSeen(Player& player, std::string_view id, bool seen);
};
