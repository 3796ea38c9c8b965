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
  JSON_FIELDS(CombatAffinityIndicatorController, arrowSprite, normalSprite, weakSprite, strongSprite, lift,
              signsHeight);
}

void CombatAffinityIndicatorController::OnAttached(const Bearer&) {
  Listen(BattleWords::ChangeAutoModeEvent);
  Listen(BattleWords::CombatStatusSetEvent);
}

void CombatAffinityIndicatorController::OnEvent(const IEvent& event) {
  if (const bool* isAuto = event.Read(BattleWords::ChangeAutoModeEvent); isAuto && *isAuto)
    SetVisible(false, true);
  const auto* status = event.Read(BattleWords::CombatStatusSetEvent);
  if (!status || status->combatantId != GetCombatantId()) return;
  lift->SetLocalPosition(
      {0, CharacterStatusEffect::Displayed(status->statusEffects).empty() ? 0 : signsHeight, 0});
}

void CombatAffinityIndicatorController::OnValidTargets(const ShowValidTargetEventData& targets) {
  const CombatantInstance* target = targets.Find(GetCombatantId());
  if (!target || targets.targetsDead != IsDead() || (IsDead() && !target->Revivable()))
    return SetVisible(false, true);

  const CombatantInstance& attacker = *targets.attackerCombatant;
  const AttackSeverity severity = attacker.FactionID() == target->FactionID()
                                      ? AttackSeverity::Strong
                                      : CombatUtils::GetMatchupAttackSeverity(attacker, *target);
  arrowSprite->SetSpriteName(severity == AttackSeverity::Strong ? strongSprite
                             : severity == AttackSeverity::Weak ? weakSprite
                                                                : normalSprite);
  SetVisible(true, IsDead());
}
