#pragma once

#include "game/combat/sim/MoveExecutionInfo.h"

// Entries of the battle's history that no move made: model and view find them by the names of their
// abilities. No record can hold these, and they never run.

// Follows the blow of which somebody died. The ability in its history is the one that struck.
struct DeathCombatAbility {
  static constexpr std::string_view TypeID = "DeathCombatAbility";
};

struct DeathCheckAbility {
  static constexpr std::string_view TypeID = "DeathCheckAbility";
  static constexpr std::string_view moveId = "death_check";

  // Says that these combatants, at least one, fell after their last moves. The choreography is a constant.
  static std::shared_ptr<MoveHistory> GenerateDeathCheckAbilityHistory(const CombatantList& fallen,
                                                                       const char* choreoId);
};

struct ExpireStatusEffectAbility {
  static constexpr std::string_view TypeID = "ExpireStatusEffectAbility";
  static constexpr std::string_view moveId = "expire_status_effect_move";

  // Says that status effects of the combatant ran out.
  static std::shared_ptr<MoveHistory> GenerateExpireStatusEffectHistory(CombatantInstance& bearer,
                                                                        MoveExecutionType executionType);
};
