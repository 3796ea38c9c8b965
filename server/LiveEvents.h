#pragma once

#include "server/Campaigns.h"

// Campaigns that open and close by a schedule, and whose progress is taken back from time to time.
struct LiveEvents {
  // With "" for the chapter, any of them will do. A campaign that is neither a live event nor a
  // tournament is always on.
  static bool IsOn(const Player& player, std::string_view campaign, std::string_view mapSet = "");

  // After a victory: until when the map keeps it.
  static void SetExpiry(Player& player, const BattlePlace& place);
};
