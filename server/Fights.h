#pragma once

#include "server/Controller.h"

struct BattlePlace;

// The one fight that a player is in, of whatever kind. The client fights it; here it is known whether it has
// begun, which it does when the first wave stands there, and that it comes to one end:
//
//   never begun     what it took is the player's again (Escrow.h)
//   begun           won or lost, as the client says; lost if it will not say any more, of which the player
//                   hears at home
struct Fights {
  // What a feature makes of how its fights have ended: one static object in its own file. The client has a
  // BattleKind of the same name.
  //
  //   const Fights::Kind arena("PvPBattle", &Arena::Finish);
  struct Outcome {
    bool won;
    int32_t stars;
    const Input& results;  // all that the client says
  };
  struct Kind {
    using Verdict = Json::Value(Call& call, const Json::Value& battle, const Outcome& outcome);
    Kind(std::string_view name, Verdict* finish);
  };

  // The price is held by the battle's id until the fight has begun.
  static void Start(Call& call, const Json::Value& battle, const Json::Value& price, const char* kind);
  static void Begin(Call& call, const std::string& battle);
  static Json::Value Finish(Call& call, const std::string& battle, const Input& results);

  // Before another one starts.
  static void EndLast(Call& call);
  // The game has been started anew. It hands in the result that it has kept, if there is one, before it asks
  // for anything that depends on the fight: what asks first for such a thing ends one that was left.
  static void OnLogin(const Player& player);
  static void EndLeft(Call& call);

  // {ID, Kind, StartedAt}; empty if there is none.
  static Json::Value Current(const Player& player) { return player.Hidden("Fight"); }
  // What the client hears of every battle, as it is on the road. Other kinds add what is theirs.
  static Json::Value VerdictOn(const BattlePlace& place, bool won, const Json::Value& rewards);
  // What missions count of a victory, wherever it was won.
  static void CountVictory(const Call& call, const Json::Value& verdict, int32_t stars, int32_t times,
                           const Json::Value& heroes = {});
};
