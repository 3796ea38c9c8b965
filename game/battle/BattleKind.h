#pragma once

#include "json/Value.h"

class BattleInstance;
class BattleResultData;
struct ArenaOpponent;

// What a kind of battle has of its own besides the fight, from the opponent to the screen of results. A kind
// is a class in the folder where it is fought, and a word in Of.
class BattleKind {
 public:
  template <class Battle>  // or its results
  static const BattleKind& Of(const Battle& battle) {
    return battle.IsPVP ? Arena() : battle.IsSurvivalMode ? LongTable() : Road();
  }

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
  static const BattleKind& Road();       // campaign/results/RoadBattles.cpp
  static const BattleKind& Arena();      // arena/ArenaBattles.cpp
  static const BattleKind& LongTable();  // survival/LongTableBattles.cpp
};
