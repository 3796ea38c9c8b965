#pragma once

#include "engine/objects/Object.h"

class BattleModel;

// What a developer has switched off in battles, or wants of them. It holds for the battles to come, too.
class BattleSwitches final : public Component {
 public:
  static void Describe(Type<BattleSwitches>& type) { type.Base<Component>(); }
  static BattleSwitches& Get();

  bool damage = true;       // the numbers over whom a move hits
  bool speedBars = true;    // who acts when
  bool turnPointer = true;  // the mark on who acts now
  bool battleUI = true;     // all that lies over the arena
  bool heroes = true;       // the player's own

  bool fellsWave = false;   // the one that stands there, after the move that is being shown
  bool winsBattle = false;  // every wave falls as it comes, up to the battle's end

  void OnLateFrame() override;

 private:
  static void FellWave(BattleModel& battle);
  std::vector<Ref<Object>> Unwanted() const;
  void HideHeroes();

  std::vector<Ref<Object>> _hidden;
  bool _heroesAreHidden = false;
};
