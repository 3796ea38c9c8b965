#pragma once

#include "server/Alliances.h"

// Every few days all alliances get a new task, and every few tasks a new ranking begins. Victories that the
// task asks for are worth points: for the player's own goals, for those of the alliance, and for its place.
struct AllianceMissions {
  static Json::Value Info(const Call& call, Alliances& alliances);  // as the client reads a mission
  static Json::Value Contributors(const Call& call, Alliances& alliances);
  static Json::Value Ranking(const Call& call, Alliances& alliances);
  static void Collect(Call& call, int32_t goal);      // of the player's own goals
  static bool Claim(const Call& call, int32_t goal);  // false if its reward has been given before
  static void MarkAsSeen(const Call& call);

  // The player's part: {Mission, Alliance, Claimed, Paid, Seen}. AlliancePayments.cpp keeps it.
  static Json::Value StateOf(const Call& call);
};
