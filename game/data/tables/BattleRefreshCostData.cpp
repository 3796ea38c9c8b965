#include "game/data/tables/BattleRefreshCostData.h"

#include "game/app/LoggingManager.h"

void BattleRefreshCost::Describe(Type<BattleRefreshCost>& type) {
  JSON_FIELDS(BattleRefreshCost, CurrencyId, CurrencyValue);
}

std::shared_ptr<const BattleRefreshCost> BattleRefreshCostData::GetRefreshCost(
    const std::string& battleProtoId, int32_t refreshAttempt) const {
  if (refreshAttempt < 1) {
    LoggingManager::LogError("BattleRefreshCostData: Refresh attempt must be greater than zero. Value: " +
                             std::to_string(refreshAttempt));
    return nullptr;
  }
  const auto prices = Rows().find(battleProtoId);
  if (prices == Rows().end() || prices->second.empty()) {
    LoggingManager::LogError("BattleRefreshCostData: No refresh cost information found for battle " +
                             battleProtoId);
    return nullptr;
  }
  return ShareAt(prices->second, std::min<int64_t>(refreshAttempt, std::ssize(prices->second)) - 1);
}

std::vector<std::string> BattleRefreshCostData::MemberNames() const {
  std::vector<std::string> names;
  for (const auto& [battle, prices] : Rows()) names.push_back(battle);
  return names;
}
