#include "game/inbox/gifts/MonthNames.h"

#include <chrono>

#include "game/cellar/LocalizationManager.h"
#include "game/cellar/TimeHelpers.h"

std::string MonthNames::Of(const LocalizationManager& texts, int64_t time, int32_t monthDelta) {
  constexpr const char* ids[] = {"tf_January",   "tf_February", "tf_March",    "tf_April",
                                 "tf_May",       "tf_June",     "tf_July",     "tf_August",
                                 "tf_September", "tf_October",  "tf_November", "tf_December"};
  const std::chrono::year_month_day date = std::chrono::floor<std::chrono::days>(
      TimeHelpers::FromUnixTime(TimeHelpers::GetStartOfMonthFor(time, monthDelta)));
  return texts.T(ids[unsigned{date.month()} - 1]);
}
