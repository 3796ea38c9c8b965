#pragma once

#include "server/ArenaBoard.h"
#include "server/Fights.h"

// Fights between players: an opponent that the match list offers, or one who has attacked the player and is
// due for revenge. The defender does not take part; his log tells him (ArenaLog.h).
struct Arena {
  // That the call's "eventId" names; a Refusal unless it is on. The player takes part from then on.
  static std::string EventOf(Call& call);

  // What the server remembers of the player's part in it: {Cycle, Matches, Streak, AttackedUntil}.
  static Json::Value StateOf(const Call& call, const std::string& event);

  // For whoever has beaten all whom he was offered.
  static constexpr const char* rewardOfAStreak = "loot_arena_streak";
  static bool IsAllWon(const Json::Value& state);

  // The heroes whom the player could send to such an event, or battle of a map.
  static Json::Value StrongestTeam(const Player& player, std::string_view id);
  // A battle against the team on the card, whose attackers are still to come.
  static Json::Value BattleAgainst(const Content& content, const std::string& event, const Json::Value& card);
  // What a victory brings is reckoned once and kept with the battle: {rewards, bonusPoints}, and of the
  // latter one for each star.
  static Json::Value OfferFor(const Call& call, const Json::Value& battle);
  // All tournaments have the same prices, or each has its own, as USE_NEW_PVP_COST says. There are three
  // kinds: "startBattleCost", "revengeCost" and "findTargetsCost".
  static Json::Value PriceOf(const Call& call, const Json::Value& battle, const char* kind);
  // The result of the action. The battle pays what the offer says, whoever goes.
  static Json::Value Start(Call& call, const Json::Value& battle, const Json::Value& offer, const char* kind);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  // The same for a node of a map, which the player holds from then on (controllers/ConquestController.cpp).
  static Json::Value Conquer(Call& call, const Json::Value& battle, bool won);

  static Json::Value Trophies(int64_t amount);  // as a reward
  // The purse shows those of the tournament that the player was in last.
  static void ShowTrophies(const Player& player, int64_t amount);
};

// What the client hears of every battle between players.
Json::Value VerdictOn(const Json::Value& battle, bool won, const Json::Value& rewards);
