#pragma once

#include "game/battle/hud/CombatHudElement.h"

class ProgressBar;
class SegmentedHealthBar;
class Sprite;

// A combatant's health, as far as the player has seen it change: green, yellow or red. Anything beyond the
// maximum is drawn on top.
class CharacterHealthBar final : public CombatHudElement {
 public:
  static constexpr float RedPercentage = 0.25f, YellowPercentage = 0.5f, LeastSeen = 0.1f;
  static void Describe(Type<CharacterHealthBar>& type);

  Ref<ProgressBar> healthBar, overhealBar;
  Ref<Sprite> healthBarGreen, healthBarYellow, healthBarRed;
  Ref<SegmentedHealthBar> segments;

  void OnLateFrame() override;

 private:
  void OnAttached(const Bearer& bearer) override;

  void Show(int32_t health, int32_t maxHealth, bool atOnce);
  void ShowColor(float fraction, float seconds);
  Routine AnimateHealthBar(float fraction);

  RoutineHandle _animation;
};
