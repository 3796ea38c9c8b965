#pragma once

#include "game/data/tables/IStaticData.h"
#include "game/profile/GameCondition.h"

struct BattleSpecialConditions {
  RuleList<GameCondition> Requirements;
  RuleList<GameCondition> Restrictions;
  std::vector<MoveId> AttackerMoves;  // what each side has from the start
  std::vector<MoveId> DefenderMoves;
  static void Describe(Type<BattleSpecialConditions>& type);
};

// Battles that not every team may enter, or that begin in a special way.
class BattleSpecialConditionsData : public StaticTable<Json::OrderedMap<BattleSpecialConditions>> {
 public:
  // Null for a battle without any.
  std::shared_ptr<const BattleSpecialConditions> GetBattleSpecialConditions(
      std::string_view battleProtoId) const;
};
