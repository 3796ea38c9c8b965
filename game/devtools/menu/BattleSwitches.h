#pragma once

#include "engine/objects/Object.h"

class BattleModel;

// What a developer has turned off in battles, or wants to happen there. This also applies to later battles.
class BattleSwitches final : public Component {
 public:
  static void Describe(Type<BattleSwitches>& type) { type.Base<Component>(); }
  static BattleSwitches& Get();

  bool damage = true;       // the numbers over characters that are hit
  bool speedBars = true;    // the order of turns
  bool turnPointer = true;  // marks the character whose turn it is
  bool battleUI = true;     // everything over the arena
  bool heroes = true;       // the player's team

  bool fellsWave = false;   // kills the current wave, after the move that is being shown
  bool winsBattle = false;  // kills every wave when it appears, until the battle is won

  void OnLateFrame() override;

 private:
  static void FellWave(BattleModel& battle);
  std::vector<Ref<Object>> Unwanted() const;
  void HideHeroes();

  std::vector<Ref<Object>> _hidden;
  bool _heroesAreHidden = false;
};
