#pragma once

#include "game/battle/hud/CombatHudElement.h"

class SegmentedHealthBar;

// A combatant's shield, while it has one. If it breaks, the bar drains before it disappears.
class CharacterShieldBar final : public CombatHudElement {
 public:
  static void Describe(Type<CharacterShieldBar>& type);

  Ref<ProgressBar> shieldBar;
  Ref<SegmentedHealthBar> segments;

 private:
  void OnAttached(const Bearer& bearer) override;
  void SetVisible(bool visible, bool force) override;

  void Show(int32_t shield, int32_t maxShield, bool atOnce);
  Routine Dismiss();

  int32_t _performerShield = 0;
  RoutineHandle _dismissal;
};
