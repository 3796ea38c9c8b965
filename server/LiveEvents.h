#pragma once

#include "server/Campaigns.h"

// Campaigns that open and close on a schedule, and whose progress is reset from time to time.
struct LiveEvents {
  // Without a map set, any open one will do. Campaigns that are neither live events nor tournaments are
  // always on.
  static bool IsOn(const Player& player, std::string_view campaign, std::string_view mapSet = "");

  // After a victory, sets the time when the progress on that map will be reset.
  static void SetExpiry(Player& player, const BattlePlace& place);
};
