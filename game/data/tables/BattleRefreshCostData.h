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

// The price for fighting a battle again before its time. It rises with every refresh on the same day.
class BattleRefreshCostData : public StaticTable<Json::OrderedMap<std::vector<BattleRefreshCost>>> {
 public:
  // Attempts count from 1. After the end of the list, the last price applies. If there is no price at all, it
  // is free, and this is logged as an error.
  CostManager::Cost GetRefreshCost(const ProtoDBManager& protoDb, const std::string& battleProtoId,
                                   int32_t refreshAttempt) const;
  std::vector<std::string> MemberNames() const { return KeysOf(Rows()); }
};
