#pragma once

#include "server/Player.h"

constexpr int32_t mostStars = 3;

// The place of a battle on the campaign maps.
struct BattlePlace {
  std::string battle, campaign, mapSet, map, node;
  int32_t chapter = 0;
  bool heroic = false;
  Json::Value chapterDesign;
};

Json::Value BattleRecord(const Content& content, const std::string& battle);  // a Refusal if there is none

std::optional<BattlePlace> FindBattle(const Content& content, std::string_view battle);

// Whether the player has won the battles before it, and its event, if it belongs to one, is running.
bool IsBattleOpen(const Player& player, const BattlePlace& place);

// A refusal to start a battle. The player is shown its reasons, each as "what: how much".
using UnmetList = std::vector<std::pair<std::string, std::string>>;
Refusal Unmet(const std::string& text, const UnmetList& requirements);

// Counts a victory. The best rating is kept.
void MarkAsWon(const Player& player, std::string_view battle, int32_t stars);
// Wins the story's first battles in order, each without a loss: the normal maps, then the heroic ones.
void WinFirstBattles(const Player& player, int32_t count);
void WinAllBattles(const Player& player);  // on every map, including events and trials
void ForgetVictories(const Player& player);
