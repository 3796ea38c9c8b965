#pragma once

#include "server/Player.h"

// Where on the campaign maps a battle stands.
struct BattlePlace {
  std::string campaign, mapSet, map, node;
  int32_t chapter = 0;
  bool heroic = false;
};

std::optional<BattlePlace> FindBattle(const Content& content, std::string_view battle);

// Whether the player has fought their way to it, and its event, if it has one, is on.
bool IsBattleOpen(const Player& player, const BattlePlace& place);
