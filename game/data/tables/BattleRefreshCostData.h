#pragma once

#include "game/data/tables/IStaticData.h"

class CurrencyPrototype;

struct BattleRefreshCost {
  Id<CurrencyPrototype> CurrencyId;
  int32_t CurrencyValue = 0;
  static void Describe(Type<BattleRefreshCost>& type);
};

// What it costs to fight a battle again before its time, more with every refresh of the day.
class BattleRefreshCostData : public StaticTable<Json::OrderedMap<std::vector<BattleRefreshCost>>> {
 public:
  // Attempts count from 1; beyond the list the last price holds. Null, and an error in the log, if there is
  // none: then it is free. later: as a CostManager::Cost
  std::shared_ptr<const BattleRefreshCost> GetRefreshCost(const std::string& battleProtoId,
                                                          int32_t refreshAttempt) const;
  std::vector<std::string> MemberNames() const;
};
