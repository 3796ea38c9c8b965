#include "game/data/tables/BattleRefreshCostData.h"

#include "game/cellar/LoggingManager.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ProtoDBManager.h"

namespace {

CostManager::Cost NoPrice(const std::string& reason) {
  LoggingManager::LogError("BattleRefreshCostData: " + reason);
  return {};
}

}  // namespace

void BattleRefreshCost::Describe(Type<BattleRefreshCost>& type) {
  JSON_FIELDS(BattleRefreshCost, CurrencyId, CurrencyValue);
}

CostManager::Cost BattleRefreshCostData::GetRefreshCost(const ProtoDBManager& protoDb,
                                                        const std::string& battleProtoId,
                                                        int32_t refreshAttempt) const {
  if (refreshAttempt < 1) {
    return NoPrice("Refresh attempt must be greater than zero. Value: " + std::to_string(refreshAttempt));
  }
  const auto prices = Rows().find(battleProtoId);
  if (prices == Rows().end() || prices->second.empty()) {
    return NoPrice("No refresh cost information found for battle " + battleProtoId);
  }
  const BattleRefreshCost& price =
      prices->second[std::min<size_t>(refreshAttempt, prices->second.size()) - 1];
  const auto currency = protoDb.GetPrototype<CurrencyPrototype>(price.CurrencyId);
  if (!currency) return NoPrice("There is no currency " + price.CurrencyId);
  return CostManager::Cost(Json::Value::Object({{currency->TypeName, int32_t{price.CurrencyValue}}}));
}
