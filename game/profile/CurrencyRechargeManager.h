#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

// Which currencies refill by themselves, how fast, and how far.
class CurrencyRechargeManager : public Tracked {
 public:
  struct CurrencyRecharge {
    float RechargeAmount = 0;  // with every tick
    float RechargeTick = 0;    // seconds
    float RechargeLimit = 0;

    bool Refills() const { return RechargeAmount > 0 && RechargeTick > 0; }
  };

  void ReloadData(const DataLoader& load);
  void Teardown() { _recharges.clear(); }
  bool IsLoaded() const { return _isLoaded; }

  std::optional<CurrencyRecharge> TryGetRecharge(std::string_view currency) const;
  // Currency::NO_CAP_VALUE for one that does not refill.
  int64_t GetRechargeLimitForCurrencyType(std::string_view currency) const;

 private:
  void OnCurrencyRechargeFileLoaded(const DataFile& file);

  Json::OrderedMap<CurrencyRecharge> _recharges;
  bool _isLoaded = false;
};
