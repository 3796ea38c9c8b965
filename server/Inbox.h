#pragma once

#include "server/Player.h"

// The messages that wait for a player. They are the content's "Letters": each is sent once, when the player
// has reached its "level", and is kept for so many "days", or for good.
struct Inbox {
  // As the client knows them.
  enum class Code {
    Success = -1,
    InvalidMessage = 1,
    MessageExpired = 2,
    NoRewards = 3,
    MessageNotClaimable = 5
  };

  // One that has not been sent under this id before. It is kept for so many days, or for good.
  static void Send(const Player& player, std::string_view id, const Json::Value& message, int64_t days);

  // By id, the newest first, without those that have expired. A limit below 1 is none.
  static Json::Value Messages(const Player& player, int32_t limit);
  static Code Claim(Player& player, std::string_view id);
  static void SetSeen(Player& player, std::string_view id, bool seen);
};
