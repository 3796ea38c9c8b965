#pragma once

#include "game/data/tables/CostManager.h"
#include "game/data/tables/IStaticData.h"

class CurrencyPrototype;
class ProtoDBManager;

struct BattleRefreshCost {
  Id<CurrencyPrototype> CurrencyId;
  AtLeast<0> CurrencyValue;
  static void Describe(Type<BattleRefreshCost>& type);
};

// What it costs to fight a battle again before its time, more with every refresh of the day.
class BattleRefreshCostData : public StaticTable<Json::OrderedMap<std::vector<BattleRefreshCost>>> {
 public:
  // Attempts count from 1; beyond the list the last price holds. Free, and an error in the log, if there is
  // none.
  CostManager::Cost GetRefreshCost(const ProtoDBManager& protoDb, const std::string& battleProtoId,
                                   int32_t refreshAttempt) const;
  std::vector<std::string> MemberNames() const { return KeysOf(Rows()); }
};
