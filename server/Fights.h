#pragma once

#include "server/Controller.h"

struct BattlePlace;

// The one fight that a player is in, of whatever kind. The client fights it. The server knows whether it has
// begun, that is, whether the first wave has appeared, and settles it in one of these ways:
//
//   never begun     the player gets back what it has cost (Escrow.h)
//   begun           won or lost, as the client reports; lost if it can no longer report, in which case the
//                   player is told at home
struct Fights {
  // Says how fights of one kind end: one static object in the feature's own file. The client has a BattleKind
  // of the same name.
  //
  //   const Fights::Kind arena("PvPBattle", &Arena::Finish);
  struct Outcome {
    bool won;
    int32_t stars;
    const Input& results;  // everything that the client reports
  };
  struct Kind {
    using Verdict = Json::Value(Call& call, const Json::Value& battle, const Outcome& outcome);
    Kind(std::string_view name, Verdict* finish);
  };

  // The price is held under the battle's id until the fight has begun.
  static void Start(Call& call, const Json::Value& battle, const Json::Value& price, const char* kind);
  static void Begin(Call& call, const std::string& battle);
  static Json::Value Finish(Call& call, const std::string& battle, const Input& results);

  // Ends the player's last fight, before another one starts.
  static void EndLast(Call& call);
  // After a restart, the game first sends the result that it has kept, if there is one. If it first asks for
  // something that depends on the fight, the player has left the fight, and EndLeft ends it.
  static void OnLogin(const Player& player);
  static void EndLeft(Call& call);

  // {ID, Kind, StartedAt}; empty if there is none.
  static Json::Value Current(const Player& player) { return player.Hidden("Fight"); }
  // What the client is told after a battle on the campaign maps. Other kinds of battle add their own members.
  static Json::Value VerdictOn(const BattlePlace& place, bool won, const Json::Value& rewards);
  // Lets missions count a victory of any kind.
  static void CountVictory(const Call& call, const Json::Value& verdict, int32_t stars, int32_t times,
                           const Json::Value& heroes = {});
};
