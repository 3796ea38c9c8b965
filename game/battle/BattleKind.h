#pragma once

#include "json/Value.h"

class BattleInstance;
class BattleResultData;
struct ArenaOpponent;

// What a kind of battle has of its own besides the fight, from the opponent to the screen of results. Each is
// one static object in the folder where it is fought, under the name by which the server starts such fights:
//
//   const ArenaBattles arena("PvPBattle");
class BattleKind {
 public:
  template <class Battle>  // or its results
  static const BattleKind& Of(const Battle& battle) {
    return Named(battle.Kind);
  }

  explicit BattleKind(std::string_view name);
  virtual ~BattleKind() = default;

  // --- the beginning
  virtual std::string SpecialConditionsOf(const BattleInstance& battle) const;  // their id
  virtual std::optional<ArenaOpponent> OpponentIn(const BattleInstance& battle) const;

  // --- while it is fought
  virtual std::string Counter() const { return ""; }  // in place of that of the waves

  // --- the end
  virtual void OnVerdict(const Json::Value& /*reply*/, BattleResultData&) const {}
  virtual void OnLateVerdict() const {}  // the player has left it, or has started the game anew since
  virtual void OnSummary(const BattleResultData&) const {}
  virtual const char* ResultScreen(const BattleResultData& results) const = 0;  // its key

 private:
  static const BattleKind& Named(const std::string& name);  // that of the road for "", and for a stranger
};
