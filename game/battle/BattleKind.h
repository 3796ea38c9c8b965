#pragma once

#include "game/analytics/TrackingManager.h"

class BattleInstance;
class BattleResultData;

// What a kind of battle brings along besides the fight itself.
class BattleKind {
 public:
  template <class Battle>  // or its results
  static const BattleKind& Of(const Battle& battle) {
    return battle.IsPVP ? Arena() : battle.IsSurvivalMode ? LongTable() : Road();
  }

  virtual ~BattleKind() = default;

  // --- the beginning
  virtual std::string SpecialConditionsOf(const BattleInstance& battle) const;  // their id
  virtual std::optional<TrackingManager::Opponent> OpponentIn(const BattleInstance&) const { return {}; }

  // --- while it is fought
  virtual std::string Counter() const { return ""; }  // in place of that of the waves

  // --- the end
  virtual void OnVerdict(const Json::Value& /*reply*/, BattleResultData&) const {}
  virtual void OnLateVerdict() const {}  // the player has left it, or has started the game anew since
  virtual void OnSummary(const BattleResultData&) const {}
  virtual const char* ResultScreen(const BattleResultData& results) const = 0;  // its key

 private:
  // Each is defined where it is fought.
  static const BattleKind& Road();       // campaign/results/RoadBattles.cpp
  static const BattleKind& Arena();      // arena/ArenaBattles.cpp
  static const BattleKind& LongTable();  // survival/LongTableBattles.cpp
};
