#pragma once

#include "game/battle/hud/CombatHudElement.h"
#include "game/cellar/Fields.h"

class Sprite;
class StatusEffectSnapshot;

// The icons of a combatant's lasting effects. Effects of one kind share an icon, whose bar counts them. This
// is also the combatant's touch area, from the mark above it down to its feet: a tap aims the chosen move at
// it, and a long press explains the effects.
class CharacterStatusEffect final : public CombatHudElement {
 public:
  static void Describe(Type<CharacterStatusEffect>& type);

  std::vector<Ref<Sprite>> statusIcons;
  std::vector<Ref<ProgressBar>> statusStack;  // one for each icon
  SpriteId greenStack, redStack;
  float ProgressBarSteps = 0.25f;
  Ref<Object> statusExtra;  // shown if there are more effects than places

  bool IsValidTarget() const { return _isValidTarget; }
  Object& Model3D() const { return *_model3D; }
  // The effects that have an icon, in the order in which they are shown.
  static std::vector<StatusEffectSnapshot> Displayed(std::vector<StatusEffectSnapshot> effects);

  void OnFrame() override;

 private:
  void OnAttached(const Bearer& bearer) override;
  void OnDied() override;
  void OnRevived() override;
  void OnValidTargets(const ShowValidTargetEventData& targets) override;

  void SetStatusEffects(const std::vector<StatusEffectSnapshot>& effects);
  bool AddSign(const std::string& icon);  // false if there is no place
  void SetClickable(bool clickable);
  void OnClickStatusEffect();
  void OnTapAndHold();

  Ref<Object> _model3D;
  bool _isUserTeam = false, _isValidTarget = false, _isRevivable = true;
};
