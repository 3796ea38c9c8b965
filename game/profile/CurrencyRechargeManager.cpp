#include "game/profile/CurrencyRechargeManager.h"

#include "game/cellar/Files.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/records/Currency.h"

void CurrencyRechargeManager::ReloadData(const DataLoader& load) {
  load(Files::currencyRechargeFile, {this, &CurrencyRechargeManager::OnCurrencyRechargeFileLoaded});
}

void CurrencyRechargeManager::OnCurrencyRechargeFileLoaded(const DataFile& file) {
  const Json::Value rules = ReadDataFile(file, "Unable to load recharges file: ");
  if (rules.IsNull()) return;
  _recharges.clear();
  for (const auto& [currency, rule] : rules.Members()) {
    _recharges[currency] = {rule["rechargeAmount"].AsFloat(), rule["rechargeTick"].AsFloat(),
                            rule["rechargeLimit"].AsFloat()};
  }
  _isLoaded = true;
}

std::optional<CurrencyRechargeManager::CurrencyRecharge> CurrencyRechargeManager::TryGetRecharge(
    std::string_view currency) const {
  const auto found = _recharges.find(currency);
  return found == _recharges.end() ? std::nullopt : std::optional(found->second);
}

int64_t CurrencyRechargeManager::GetRechargeLimitForCurrencyType(std::string_view currency) const {
  const auto found = _recharges.find(currency);
  return found == _recharges.end() ? Currency::NO_CAP_VALUE
                                   : static_cast<int64_t>(found->second.RechargeLimit);
}
