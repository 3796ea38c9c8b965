#pragma once

#include "game/combat/sim/MoveHistory.h"

// Entries of the battle's history that no move made: the view finds them by the names of their abilities.

class DeathCheckAbility {
 public:
  static constexpr std::string_view TypeID = "DeathCheckAbility";
  // Says that these combatants, at least one, fell.
  static std::shared_ptr<MoveHistory> GenerateDeathCheckAbilityHistory(
      const std::vector<std::string>& actorIds, const std::string& choreoId);
};

class ExpireStatusEffectAbility {
 public:
  static constexpr std::string_view TypeID = "ExpireStatusEffectAbility";
  // Says that status effects of the combatant ran out.
  static std::shared_ptr<MoveHistory> GenerateExpireStatusEffectHistory(const std::string& actorId,
                                                                        MoveExecutionType executionType);
};
