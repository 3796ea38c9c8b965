#pragma once

#include "json/Standard.h"

class LocalizationManager;

// Times in whole seconds, either since 1970 in UTC or remaining, and how the screens write them.
class TimeHelpers {
 public:
  struct Parts {
    int32_t weeks, days, hours, minutes, seconds;
  };
  static Parts GetTimeParts(int64_t duration);

  template <class Duration>
  static int64_t ToUnixTime(std::chrono::sys_time<Duration> time) {
    return std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count();
  }
  static std::chrono::sys_seconds FromUnixTime(int64_t time) {
    return std::chrono::sys_seconds(std::chrono::seconds(time));
  }
  static int64_t GetMidnightFor(int64_t time);
  static int64_t GetStartOfMonthFor(int64_t time, int32_t monthDelta = 0);

  // "1 d 3 h"; the short form has only the larger unit.
  static std::string FormatTimeRemaining(const LocalizationManager& loc, int64_t duration);
  static std::string FormatTimeRemainingShort(const LocalizationManager& loc, int64_t duration);
  // "1 d 3 h ago"
  static std::string FormatTimeAgo(const LocalizationManager& loc, int64_t duration,
                                   int64_t maxJustNowSeconds);
  static std::string FormatTimeAgoShort(const LocalizationManager& loc, int64_t duration,
                                        int64_t maxJustNowSeconds);
  static std::string GetHMSString(int64_t duration);  // "25:00:00"
};
