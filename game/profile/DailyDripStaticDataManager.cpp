#include "game/profile/DailyDripStaticDataManager.h"

#include "game/cellar/Files.h"
#include "game/data/config/ConfigFile.h"

void DailyDripStaticDataManager::ReloadData(const DataLoader& load) {
  load(Files::dailyDripFile, {this, &DailyDripStaticDataManager::OnDailyDripFileLoaded});
}

void DailyDripStaticDataManager::OnDailyDripFileLoaded(const DataFile& file) {
  const Json::Value table = ReadDataFile(file, "Unable to load daily drip file: ");
  if (table.IsNull()) return;
  _dripCurrency = table["dripCurrency"].Text();
  _levels.clear();
  for (const Json::Value& level : table["levels"].Elements()) {
    _levels.push_back({level["minimumCollectValue"].AsLong(), level["maxStoredValue"].AsLong(),
                       level["baseFillRatePerHour"].AsLong(),
                       level["fillRatePerHourPerOwnedCharacter"].AsLong()});
  }
}

DailyDripLevel DailyDripStaticDataManager::GetLevelData(int32_t playerLevel) const {
  if (_levels.empty()) return {};
  return _levels[std::clamp<int64_t>(playerLevel, 1, std::ssize(_levels)) - 1];
}
