#pragma once

#include <deque>

#include "game/battle/hud/CombatHudElement.h"
#include "game/cellar/Fields.h"

class Sprite;

// Shows how close a combatant is to its turn, next to the sign of its class. It glows during the turn.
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

  std::deque<float> _due;  // shown one by one, so that a full meter is seen before it starts again
  RoutineHandle _animation;
};
