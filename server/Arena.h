#pragma once

#include "server/ArenaBoard.h"
#include "server/Fights.h"

// Fights between players. The opponent is one from the match list, or somebody who attacked the player
// before: then this is revenge. The defender takes no part, and reads about the fight in a log (ArenaLog.h).
struct Arena {
  // The event in the call's "eventId"; a Refusal if it is not running. This also enters the player in it.
  static std::string EventOf(Call& call);

  // What the server stores about the player in this event: {Cycle, Matches, Streak, AttackedUntil}.
  static Json::Value StateOf(const Call& call, const std::string& event);

  // For a player who has beaten everybody on the match list.
  static constexpr const char* rewardOfAStreak = "loot_arena_streak";
  static bool IsAllWon(const Json::Value& state);

  // The strongest heroes that the player could send to this event, or to this battle on a map.
  static Json::Value StrongestTeam(const Player& player, std::string_view id);
  // A battle against the team on the card. The attackers are added later.
  static Json::Value BattleAgainst(const Content& content, const std::string& event, const Json::Value& card);
  // The rewards of a victory: {rewards, bonusPoints}, with one entry of bonusPoints for each star. They are
  // computed once and stored with the battle.
  static Json::Value OfferFor(const Call& call, const Json::Value& battle);
  // The price of such a battle: "startBattleCost", "revengeCost" or "findTargetsCost". If USE_NEW_PVP_COST is
  // off, all tournaments share one price for all three.
  static Json::Value PriceOf(const Call& call, const Json::Value& battle, const char* kind);
  // Returns the action's result. The rewards are those of the offer, whichever heroes fight.
  static Json::Value Start(Call& call, const Json::Value& battle, const Json::Value& offer, const char* kind);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  // The same for a node on a map, which the player then holds (controllers/ConquestController.cpp).
  static Json::Value Conquer(Call& call, const Json::Value& battle, bool won);

  static Json::Value Trophies(int64_t amount);  // as a reward
  // Among the currencies, the player sees the trophies of the tournament that was visited last.
  static void ShowTrophies(const Player& player, int64_t amount);
};

// What the client is told after every battle between players.
Json::Value VerdictOn(const Json::Value& battle, bool won, const Json::Value& rewards);
