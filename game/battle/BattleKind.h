#pragma once

#include "json/Value.h"

class BattleInstance;
class BattleResultData;
struct ArenaOpponent;

// What differs between kinds of battles apart from the fight, from the opponent to the result screen. Each
// kind is a static object in its feature's folder. The server uses its name when it starts such a battle:
//
//   const ArenaBattles arena("PvPBattle");
class BattleKind {
 public:
  template <class Battle>  // a battle or its results
  static const BattleKind& Of(const Battle& battle) {
    return Named(battle.Kind);
  }

  explicit BattleKind(std::string_view name);
  virtual ~BattleKind() = default;

  // --- the beginning
  virtual std::string SpecialConditionsOf(const BattleInstance& battle) const;  // returns their id
  virtual std::optional<ArenaOpponent> OpponentIn(const BattleInstance& battle) const;

  // --- while it is fought
  virtual std::string Counter() const { return ""; }  // replaces the wave counter, unless it is empty

  // --- the end
  virtual void OnVerdict(const Json::Value& /*reply*/, BattleResultData&) const {}
  virtual void OnLateVerdict() const {}  // the player has left the battle or restarted the game since
  virtual void OnSummary(const BattleResultData&) const {}
  virtual const char* ResultScreen(const BattleResultData& results) const = 0;  // its key

 private:
  static const BattleKind& Named(const std::string& name);  // "Battle" if the name is "" or unknown
};
