#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

// How the well fills at one player level.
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
  // Levels beyond the end of the table use its last row. Without a table, nothing drips.
  DailyDripLevel GetLevelData(int32_t playerLevel) const;

 private:
  void OnDailyDripFileLoaded(const DataFile& file);

  std::string _dripCurrency;
  std::vector<DailyDripLevel> _levels;
};
