#pragma once

#include "server/Player.h"

constexpr int32_t mostStars = 3;

// Where on the campaign maps a battle stands.
struct BattlePlace {
  std::string battle, campaign, mapSet, map, node;
  int32_t chapter = 0;
  bool heroic = false;
  Json::Value chapterDesign;
};

Json::Value BattleRecord(const Content& content, const std::string& battle);  // a Refusal if there is none

std::optional<BattlePlace> FindBattle(const Content& content, std::string_view battle);

// Whether the player has fought their way to it, and its event, if it has one, is on.
bool IsBattleOpen(const Player& player, const BattlePlace& place);

// The refusal of a start whose reasons the player is shown, each as "what: how much".
using UnmetList = std::vector<std::pair<std::string, std::string>>;
Refusal Unmet(const std::string& text, const UnmetList& requirements);

// Counts a victory. The best rating stays.
void MarkAsWon(const Player& player, std::string_view battle, int32_t stars);
// So many of the story's battles, in their order and without a loss: the normal maps, then the heroic ones.
void WinFirstBattles(const Player& player, int32_t count);
void WinAllBattles(const Player& player);  // on every map, the events' and the trials included
void ForgetVictories(const Player& player);
