#pragma once

#include "game/battle/hud/CombatHudElement.h"
#include "game/cellar/Fields.h"

class Sprite;
class StatusEffectSnapshot;

// The signs of what lasts on a combatant; effects of one kind share a sign, whose bar counts them. It is also
// where fingers meet the combatant, from the mark over it to its feet: a tap aims the chosen move, a long
// press asks about the effects.
class CharacterStatusEffect final : public CombatHudElement {
 public:
  static void Describe(Type<CharacterStatusEffect>& type);

  std::vector<Ref<Sprite>> statusIcons;
  std::vector<Ref<ProgressBar>> statusStack;  // one for each icon
  SpriteId greenStack, redStack;
  float ProgressBarSteps = 0.25f;
  Ref<Object> statusExtra;  // there are more than places

  bool IsValidTarget() const { return _isValidTarget; }
  Object& Model3D() const { return *_model3D; }
  // Those that have a sign, in the order in which they are shown.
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
