#include "engine/objects/World.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/CombatPlayMoveData.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/ui/kit/floating/FloatersUIController.h"

// The part of CombatUtils that only the view needs.

void CombatUtils::GetStatusEffectListUISorted(std::vector<StatusEffectSnapshot>& effects) {
  const auto ordered = std::ranges::stable_partition(effects, [](const StatusEffectSnapshot& effect) {
    return effect.VisibilityOrder >= StatusEffectSnapshot::noVisibilityOrder;
  });
  std::ranges::stable_sort(ordered, std::greater(), &StatusEffectSnapshot::VisibilityOrder);
}

bool CombatUtils::CombatAbilityTypeUsesCharacterTinting(CombatAbilityType type) {
  return type == CombatAbilityType::DamageOverTimeCombatAbility ||
         type == CombatAbilityType::HealOverTimeCombatAbility;
}

int32_t CombatUtils::AttachToHealthModelNode(const Ref<Object>& model, const Ref<Object>& floater) {
  const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>();
  if (!floaters) {
    LoggingManager::LogError("CombatUtils::AttachToHealthModelNode - Cannot Find FloatersUI.");
    return FloatersUIController::noHandle;
  }
  const Ref<Object> node = model->FindChild("EnemyHealthBarNode");
  const auto layer = static_cast<int32_t>(FloatersUIController::FloaterType::Other);
  return floaters->BindFloaterToObject(node ? node : model, floater, layer, false);
}
