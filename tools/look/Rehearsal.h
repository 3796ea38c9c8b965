#pragma once

#include "json/Standard.h"

class BattleModel;
class CombatantInstance;

// A battle in the running game in which nobody makes decisions. The characters stand in an arena and play the
// moves that they are given, with the real rules and the real view. Use it to look at moves, to time them or
// to test them.
class Rehearsal {
 public:
  struct Cast {
    std::vector<std::string> attackers, defenders;  // ids of characters, up to four on each side
    std::string battle = "battle_1_1";  // defines the arena, and the first wave's boss if it has one
  };
  // Puts the owner of this move on the side where it belongs, with others around. Throws if nobody owns it.
  static Cast CastFor(const std::string& moveId);

  // `step` runs a frame of the game. Throws std::runtime_error if something does not happen in time.
  explicit Rehearsal(std::function<void()> step) : _step(std::move(step)) {}

  void Enter(const Cast& cast);  // does not wait
  void Begin(const Cast& cast);  // returns when everybody is in place

  // Makes the move's owner play it, whatever its cooldown, on the character at this place of the targeted
  // team. First everybody is healed, unless the move is to kill. For a revival, a friend is killed first.
  void Cue(const std::string& moveId, int32_t place = 0, bool deadly = false);
  static bool IsAtRest();
  int32_t AwaitRest();  // returns how many frames it took
  int32_t Await(const std::string& what, const std::function<bool()>& condition);

  static BattleModel& Model();
  static std::vector<CombatantInstance*> Team(bool attackers);

 private:
  void Fell(CombatantInstance& victim);

  std::function<void()> _step;
};
