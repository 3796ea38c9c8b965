#include "game/battle/hud/CombatAffinityIndicatorController.h"

#include "engine/toolkit/Sprite.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/data/config/GlobalConfigManager.h"

static const Json::Registered<CombatAffinityIndicatorController> registered;

void CombatAffinityIndicatorController::Describe(Type<CombatAffinityIndicatorController>& type) {
  type.Base<CombatHudElement>();
  JSON_FIELDS(CombatAffinityIndicatorController, arrowSprite, normalSprite, weakSprite, strongSprite,
              uselessSprite, lift, signsHeight);
}

void CombatAffinityIndicatorController::OnAttached(const Bearer&) {
  const auto leaveToAI = [this](const bool& isAuto) {
    if (isAuto) SetVisible(false, true);
  };
  const auto makeRoom = [this](const BattleWords::SetStatusEffectEventData& status) {
    if (status.combatantId != GetCombatantId()) return;
    const bool hasSigns = !CharacterStatusEffect::Displayed(status.statusEffects).empty();
    lift->SetLocalPosition({0, hasSigns ? signsHeight : 0, 0});
  };
  Hear(BattleWords::ChangeAutoModeEvent, {this, leaveToAI});
  Hear(BattleWords::CombatStatusSetEvent, {this, makeRoom});
}

void CombatAffinityIndicatorController::OnValidTargets(const ShowValidTargetEventData& targets) {
  const CombatantInstance* target = targets.Find(GetCombatantId());
  if (!target || targets.targetsDead != IsDead() || (IsDead() && !target->Revivable()))
    return SetVisible(false, true);

  arrowSprite->SetSpriteName(SpriteFor(*targets.attackerCombatant, *target));
  SetVisible(true, IsDead());
}

const SpriteId& CombatAffinityIndicatorController::SpriteFor(const CombatantInstance& attacker,
                                                             const CombatantInstance& target) const {
  if (attacker.FactionID() == target.FactionID()) return strongSprite;
  if (target.IsImmuneToEffect(BattleWords::ImmunityType::Damage)) return uselessSprite;
  switch (CombatUtils::GetMatchupAttackSeverity(attacker, target)) {
    case AttackSeverity::Strong:
      return strongSprite;
    case AttackSeverity::Weak:
      return weakSprite;
    default:
      return normalSprite;
  }
}
