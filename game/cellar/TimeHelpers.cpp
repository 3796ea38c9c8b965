#include "game/cellar/TimeHelpers.h"

#include "game/cellar/LocalizationManager.h"

namespace {

constexpr int64_t minute = 60, hour = 3600, day = 86400, week = 604800;

// The largest unit that is not 0, and the next one unless that is 0. Gives nothing below a minute.
std::optional<std::pair<std::string, LocalizationManager::Values>> LargestUnits(int64_t duration, bool two) {
  const TimeHelpers::Parts parts = TimeHelpers::GetTimeParts(duration);
  const std::pair<const char*, int32_t> units[] = {{"w", parts.weeks},
                                                   {"d", parts.days},
                                                   {"hh", parts.hours},
                                                   {"mm", parts.minutes},
                                                   {"ss", parts.seconds}};
  for (size_t i = 0; i < 4; ++i) {
    const auto& [name, count] = units[i];
    if (count < 1) continue;
    std::string id = std::string("tf_time_") + name;
    LocalizationManager::Values values = {{name, std::to_string(count)}};
    if (const auto& [nextName, nextCount] = units[i + 1]; two && nextCount > 0) {
      id += std::string("_") + nextName;
      values.emplace_back(nextName, std::to_string(nextCount));
    }
    return std::pair(std::move(id), std::move(values));
  }
  return std::nullopt;
}

std::string Remaining(const LocalizationManager& loc, int64_t duration, bool two) {
  if (const auto units = LargestUnits(duration, two)) return loc.T(units->first, units->second);
  return loc.T("tf_time_ss", {{"ss", std::to_string(duration % minute)}});
}

std::string Ago(const LocalizationManager& loc, int64_t duration, int64_t maxJustNowSeconds, bool two) {
  if (const auto units = LargestUnits(duration, two)) return loc.T(units->first + "_ago", units->second);
  if (duration % minute < maxJustNowSeconds) return loc.T("tf_time_just_now");
  return loc.T("tf_time_less_mm_ago", {{"mm", "1"}});
}

}  // namespace

TimeHelpers::Parts TimeHelpers::GetTimeParts(int64_t duration) {
  const auto count = [duration](int64_t within, int64_t unit) {
    return static_cast<int32_t>(duration % within / unit);
  };
  return {static_cast<int32_t>(duration / week), count(week, day), count(day, hour), count(hour, minute),
          count(minute, 1)};
}

int64_t TimeHelpers::GetMidnightFor(int64_t time) {
  return ToUnixTime(std::chrono::floor<std::chrono::days>(FromUnixTime(time)));
}

int64_t TimeHelpers::GetStartOfMonthFor(int64_t time, int32_t monthDelta) {
  tm date{};
  gmtime_r(&time, &date);
  tm start{};
  start.tm_year = date.tm_year;
  start.tm_mon = date.tm_mon + monthDelta;  // timegm also accepts month 13
  start.tm_mday = 1;
  return timegm(&start);
}

std::string TimeHelpers::FormatTimeRemaining(const LocalizationManager& loc, int64_t duration) {
  return Remaining(loc, duration, true);
}
std::string TimeHelpers::FormatTimeRemainingShort(const LocalizationManager& loc, int64_t duration) {
  return Remaining(loc, duration, false);
}
std::string TimeHelpers::FormatTimeAgo(const LocalizationManager& loc, int64_t duration,
                                       int64_t maxJustNowSeconds) {
  return Ago(loc, duration, maxJustNowSeconds, true);
}
std::string TimeHelpers::FormatTimeAgoShort(const LocalizationManager& loc, int64_t duration,
                                            int64_t maxJustNowSeconds) {
  return Ago(loc, duration, maxJustNowSeconds, false);
}

std::string TimeHelpers::GetHMSString(int64_t duration) {
  char text[32];
  std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", static_cast<long long>(duration / hour),
                static_cast<long long>(duration % hour / minute), static_cast<long long>(duration % minute));
  return text;
}
