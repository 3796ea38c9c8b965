#include "game/system/notifications/LocalNotificationConfig.h"

#include <chrono>

#include "game/cellar/TimeHelpers.h"

namespace {

// Reads "18:30" or "18:30:15", also after a date.
int32_t TimeOfDay(const Json::Value& text) {
  const std::string time = text.Text().substr(text.Text().find_last_of(" T") + 1);
  int hours = -1, minutes = -1, seconds = 0;
  const int read = std::sscanf(time.c_str(), "%d:%d:%d", &hours, &minutes, &seconds);
  if (read < 2 || hours < 0 || hours > 23 || minutes < 0 || minutes > 59 || seconds < 0 || seconds > 59)
    throw std::runtime_error("\"" + text.Text() + "\" is no time of day");
  return (hours * 60 + minutes) * 60 + seconds;
}

// Reads Unix seconds or a date such as "2027-01-31", with or without a time of day, in UTC.
int64_t Moment(const Json::Value& value) {
  if (!value.IsString()) return value.AsLong();
  int year = 0;
  unsigned month = 0, day = 0;
  const std::string text = value.Text();
  const bool isRead = std::sscanf(text.c_str(), "%d-%u-%u", &year, &month, &day) == 3;
  const auto date = std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day);
  if (!isRead || !date.ok()) throw std::runtime_error("\"" + text + "\" is no date");
  return TimeHelpers::ToUnixTime(std::chrono::sys_days(date)) +
         (text.find(':') == text.npos ? 0 : TimeOfDay(value));
}

}  // namespace

LocalNotificationConfig::LocalNotificationConfig(const Json::Value& data)
    : ID(data["ID"].Text()),
      enabled(data["Enabled"].AsBoolean()),
      eventTrigger(data["EventTrigger"].Text()),
      scheduleOffset(data["ScheduleOffset"].AsLong()),
      repeatInterval(data["RepeatInterval"].AsLong()),
      maximumSimultaneous(data["MaximumSimultaneous"].AsInt()),
      initialPriority(data["InitialPriority"].AsInt()),
      repeatPriority(data["RepeatPriority"].AsInt()),
      startTimestamp(Moment(data["StartTime"])),
      endTimestamp(Moment(data["EndTime"])),
      startWindow(TimeOfDay(data["StartWindowLocalTime"])),
      endWindow(TimeOfDay(data["EndWindowLocalTime"])),
      notificationTag(data["notificationTag"].Text()),
      broadcastID(data["broadcastID"].AsInt()),
      badgeNumber(data["BadgeNumber"].AsInt()),
      title(data["Title"].Text()),
      experimentID(data["ExperimentID"].Text()),
      channelId(data["channelId"].Text()) {
  for (const Json::Value& body : data["ExperimentBody"].Elements()) experimentBody.push_back(body.Text());
}
