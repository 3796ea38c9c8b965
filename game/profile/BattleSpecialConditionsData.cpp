#include "game/profile/BattleSpecialConditionsData.h"

void BattleSpecialConditions::Describe(Type<BattleSpecialConditions>& type) {
  JSON_FIELDS(BattleSpecialConditions, Requirements, Restrictions, AttackerMoves, DefenderMoves);
}

std::shared_ptr<const BattleSpecialConditions> BattleSpecialConditionsData::GetBattleSpecialConditions(
    std::string_view battleProtoId) const {
  const auto conditions = Rows().find(battleProtoId);
  return conditions == Rows().end() ? nullptr : Share(conditions->second);
}
