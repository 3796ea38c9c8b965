#pragma once

#include "game/combat/sim/MoveExecutionInfo.h"

// Entries in the battle's history that no move has made. The model and the view find them by the names of
// their abilities. These abilities never appear in records, and never run.

// Follows the blow that killed somebody. The ability in its history is the one that struck.
struct DeathCombatAbility {
  static constexpr std::string_view TypeID = "DeathCombatAbility";
};

struct DeathCheckAbility {
  static constexpr std::string_view TypeID = "DeathCheckAbility";
  static constexpr std::string_view moveId = "death_check";

  // Reports that these combatants (at least one) fell after their last moves. `choreoId` must be a constant,
  // because the history only refers to it.
  static std::shared_ptr<MoveHistory> GenerateDeathCheckAbilityHistory(const CombatantList& fallen,
                                                                       const char* choreoId);
};

struct ExpireStatusEffectAbility {
  static constexpr std::string_view TypeID = "ExpireStatusEffectAbility";
  static constexpr std::string_view moveId = "expire_status_effect_move";

  // Reports that status effects of the combatant have run out.
  static std::shared_ptr<MoveHistory> GenerateExpireStatusEffectHistory(CombatantInstance& bearer,
                                                                        MoveExecutionType executionType);
};
