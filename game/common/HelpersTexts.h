#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/HeroStat.h"

class LocalizationManager;
class OstrelApp;
enum class ConditionalOperationType : int32_t;

// Numbers and times.
namespace Helpers {

// 1,999 is "1.9K": rounded down, so never more than there is. Below 1,000, the given format is used.
std::string GetNumberWithAbbreviation(int64_t value, std::string_view defaultNumberFormat = "N0");
// "1:02:05", or if verbose "1 h 2 m 5 s" with only the units that are wanted.
std::string PrettyPrintTimeString(int64_t secondsLeft, bool verbose, bool useHours, bool useMinutes,
                                  bool useSeconds);
std::string PopulateTimeString(std::string format, int64_t secondsLeft, const LocalizationManager& loc);
std::string TriumphToString(int64_t triumph);
float TriumphToUniversePercent(int64_t triumph);

// Text ids.
std::string GetLocStringForStat(HeroStat stat);
std::string GetFullLocStringForStat(HeroStat stat);
std::string GetDamageTypeLocByString(std::string_view damageType, const LocalizationManager& loc);
std::string GetDamageTypeTexture(BattleWords::DamageType damageType);
// The text, with the names of colors replaced by their codes.
std::string GetLocalizationColor(const std::string& id, const LocalizationManager& loc);

// Rounds halves up, even below zero.
inline float Round(float f) {
  return std::floor(f + 0.5f);
}
inline int32_t RoundToInt(float f) {
  return static_cast<int32_t>(Round(f));
}

bool CheckConditionalValue(float value, float testValue, ConditionalOperationType condition);

// The server's day ends at midnight, UTC.
int64_t GetEndOfDayTime(const OstrelApp& app);
int64_t GetEndOfDayTimeLeft(const OstrelApp& app);

}  // namespace Helpers
