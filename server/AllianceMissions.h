#pragma once

#include "server/Alliances.h"

// Every few days all alliances get a new mission, and every few missions a new ranking begins. Victories that
// suit the mission earn points: for the player's own goals, the alliance's goals, and its ranking.
struct AllianceMissions {
  static Json::Value Info(const Call& call, Alliances& alliances);  // in the client's format
  static Json::Value Contributors(const Call& call, Alliances& alliances);
  static Json::Value Ranking(const Call& call, Alliances& alliances);
  static void Collect(Call& call, int32_t goal);      // for one of the player's own goals
  static bool Claim(const Call& call, int32_t goal);  // false if its reward has been given before
  static void MarkAsSeen(const Call& call);

  // The player's own data: {Mission, Alliance, Claimed, Paid, Seen}. AlliancePayments.cpp updates it.
  static Json::Value StateOf(const Call& call);
};
