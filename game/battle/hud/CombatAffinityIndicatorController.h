#pragma once

#include "game/battle/hud/CombatHudElement.h"
#include "game/cellar/Fields.h"

class Sprite;

// Marks a combatant that the chosen move can reach, and shows if the hit would be strong, weak or useless.
class CombatAffinityIndicatorController final : public CombatHudElement {
 public:
  static void Describe(Type<CombatAffinityIndicatorController>& type);

  Ref<Sprite> arrowSprite;
  SpriteId normalSprite, weakSprite, strongSprite, uselessSprite;
  Ref<Object> lift;  // moves up to make room for the effect icons
  float signsHeight = 0;

 private:
  void OnAttached(const Bearer& bearer) override;
  void OnRevived() override { SetVisible(false, true); }
  void OnCinematicEnded() override {}
  void OnValidTargets(const ShowValidTargetEventData& targets) override;
  const SpriteId& SpriteFor(const CombatantInstance& attacker, const CombatantInstance& target) const;
};
