#pragma once

#include "json/Standard.h"

class BattleModel;
class CombatantInstance;

// A battle of the running game in which nobody decides anything: its people stand in an arena and play the
// moves that they are told to, by the real rules and through the real view. For those who look at moves, time
// them or test them.
class Rehearsal {
 public:
  struct Cast {
    std::vector<std::string> attackers, defenders;  // people, up to four each
    std::string battle = "battle_1_1";  // gives the arena, and the first wave's boss if it has one
  };
  // The owner of the move on its side, with others around it. Throws for a move that nobody owns.
  static Cast CastFor(const std::string& moveId);

  // `step` runs a frame of the game. Whatever is waited for in vain throws std::runtime_error.
  explicit Rehearsal(std::function<void()> step) : _step(std::move(step)) {}

  void Enter(const Cast& cast);  // only begins to
  void Begin(const Cast& cast);  // returns when everybody stands ready

  // Has its owner make the move, whatever its cooldown, at the one in that place of the team that it aims at.
  // Everybody is healthy beforehand, unless the blow is to be deadly; for a revival a friend falls first.
  void Cue(const std::string& moveId, int32_t place = 0, bool deadly = false);
  static bool IsAtRest();
  int32_t AwaitRest();  // how many frames that took
  int32_t Await(const std::string& what, const std::function<bool()>& condition);

  static BattleModel& Model();
  static std::vector<CombatantInstance*> Team(bool attackers);

 private:
  void Fell(CombatantInstance& victim);

  std::function<void()> _step;
};
