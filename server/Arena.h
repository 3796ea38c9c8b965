#pragma once

#include "server/ArenaBoard.h"
#include "server/Controller.h"

// Fights between players: an opponent that the match list offers, or one who has attacked the player and is
// due for revenge. The defender does not take part; his log tells him. Now and then a rival of the server
// attacks a player, too.
struct Arena {
  // That the call's "eventId" names; a Refusal unless it is on. The player takes part from then on.
  static std::string EventOf(Call& call);

  // What the server remembers of the player's part in it: {Cycle, Matches, Streak, AttackedUntil}.
  static Json::Value StateOf(const Call& call, const std::string& event);

  // A battle against the team on the card, whose attackers are still to come.
  static Json::Value BattleAgainst(const Content& content, const std::string& event, const Json::Value& card);
  static Json::Value RewardsFor(const Call& call, const Json::Value& battle);  // of a victory, without stars
  static Json::Value Start(Call& call, const Json::Value& battle);             // the result of the action
  static Json::Value Finish(Call& call, const Json::Value& battle, bool won, int32_t stars);
  // The same for a node of a map, which the player holds from then on (ConquestController.cpp).
  static Json::Value Conquer(Call& call, const Json::Value& battle, bool won);

  // What others have done to the player, the oldest first.
  static Json::Value Log(Call& call, const std::string& event);
  static Json::Value Attack(const Call& call, const std::string& battle);  // an entry of it; null if none

  // Prototypes of the heroes who bring more trophies on that day.
  static std::vector<std::string> BonusHeroes(const Content& content, std::string_view campaign, int64_t day);
};

// What the client hears of every battle between players.
Json::Value VerdictOn(const Json::Value& battle, bool won, const Json::Value& rewards);

// All that a table of loot without chance gives.
Json::Value PromiseOf(const Content& content, std::string_view table);
