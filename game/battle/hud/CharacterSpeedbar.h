#pragma once

#include <deque>

#include "game/battle/hud/CombatHudElement.h"
#include "game/cellar/Fields.h"

class Sprite;

// How near a combatant is to its turn, beside the sign of its class. It glows for whoever acts.
class CharacterSpeedbar final : public CombatHudElement {
 public:
  static void Describe(Type<CharacterSpeedbar>& type);

  Ref<ProgressBar> speedBar;
  Ref<Sprite> Affinity, AffinityGround, SpeedSprite;
  Ref<Object> TurnMark;
  SpriteId SpeedMeterFullSpriteName, SpeedMeterGlowSpriteName;
  float delayBeforeNextAppearance = 0;

 private:
  void OnAttached(const Bearer& bearer) override;

  Routine Appear();
  void ShowTurn(const std::shared_ptr<CombatantInstance>& acting);
  void Show(float fraction);
  Routine AnimateSpeedBar();

  std::deque<float> _due;  // one after the other, so that a meter is seen full before it starts anew
  RoutineHandle _animation;
};
