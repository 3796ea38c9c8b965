#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

// What drips into the player's store, by player level.
struct DailyDripLevel {
  int64_t MinimumCollectValue = 0;
  int64_t MaxStoredValue = 0;
  int64_t BaseFillRatePerHour = 0;
  int64_t FillRatePerHourPerOwnedCharacter = 0;
};

class DailyDripStaticDataManager : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Teardown() { _levels.clear(); }

  const std::string& DripCurrency() const { return _dripCurrency; }
  // Beyond the table's end the last level counts; without a table nothing drips.
  DailyDripLevel GetLevelData(int32_t playerLevel) const;

 private:
  void OnDailyDripFileLoaded(const DataFile& file);

  std::string _dripCurrency;
  std::vector<DailyDripLevel> _levels;
};
