#pragma once

#include "game/cellar/Event.h"
#include "game/combat/sim/TurnInstance.h"

class ArenaTeamInstance;

struct CharacterSpeedbarEventData {
  std::string CombatantID;
  float Speed = 0;  // how full the bar is
};

// Decides who acts next. Everybody's meter fills with their speed. The first to reach the threshold gets a
// turn, which costs a full meter.
class SpeedInstance {
 public:
  static constexpr EventName<CharacterSpeedbarEventData> CharacterSpeedbarEvent{"UpdateSpeed"};

  SpeedInstance(BattleModel& battle, const ArenaTeamInstance& defenders);

  // True if only the meters have grown and nobody can act yet. Then it is called again in the same frame.
  bool Update();
  void PassDecisionToController(std::string_view abilityID, std::string_view priorityTargetID);

  TurnInstance& CurrentTurnInstance() { return _turn; }
  // The combatant with the fullest meter, or the first of several; null if no meter is full.
  static CombatantInstance* CalculateNextCombatantInList(const CombatantList& characters);
  float GetSpeedOfCurrentMode(const CombatantInstance& combatant) const;

 private:
  bool FillMeters();
  void EndTurn();
  void ShowSpeeds() const;
  std::optional<float> CalcAdjustedPercentages(const CombatantInstance& combatant) const;

  BattleModel& _battle;
  TurnInstance _turn;
  CombatantList _characters;  // the attackers, then the defenders
};
