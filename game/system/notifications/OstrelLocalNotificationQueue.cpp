#include "game/system/notifications/OstrelLocalNotificationQueue.h"

#include "engine/base/Clock.h"
#include "engine/device/Preferences.h"
#include "engine/services/LocalNotifications.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ExperimentManager.h"
#include "game/profile/Profile.h"
#include "game/system/notifications/OstrelLocalNotificationDataManager.h"
#include "json/Parser.h"
#include "json/Writer.h"

static const Managed<OstrelLocalNotificationQueue> queue(
    {.setUp = &OstrelLocalNotificationQueue::Setup, .tearDown = &OstrelLocalNotificationQueue::Teardown});

OstrelLocalNotificationQueue& OstrelApp::GetLocalNofitQueue() const {
  return queue.Of(*this);
}

namespace {

constexpr int64_t secondsPerDay = 86400;

// Converts Unix time to the time on the device's clock, also in seconds, and back.
int64_t ToLocalClock(int64_t time) {
  tm date{};
  localtime_r(&time, &date);
  return time + date.tm_gmtoff;
}
int64_t FromLocalClock(int64_t clock) {
  tm date{};
  gmtime_r(&clock, &date);
  date.tm_isdst = -1;
  return mktime(&date);
}

// Moves the time into the hours in which the player may be disturbed.
int64_t FitIntoWindow(const LocalNotificationConfig& config, int64_t time) {
  int64_t clock = ToLocalClock(time), ofDay = clock % secondsPerDay;
  if (ofDay > config.endWindow) {
    clock += secondsPerDay - ofDay;
    ofDay = 0;
  }
  if (ofDay < config.startWindow) clock += config.startWindow - ofDay;
  return FromLocalClock(clock);
}

bool IsInSeason(const LocalNotificationConfig& config, int64_t time) {
  return time >= config.startTimestamp &&
         (config.endTimestamp == LocalNotificationConfig::noEnd || time <= config.endTimestamp);
}

}  // namespace

void OstrelLocalNotificationQueue::Setup() {
  Restore();
}

// Drops everything if the stored text is unreadable.
void OstrelLocalNotificationQueue::Restore() {
  _notifs.clear();
  const std::string cached = Preferences::GetString(CachedNotifStack);
  Preferences::SetString(CachedNotifStack, "");
  if (cached.empty()) return;
  try {
    for (const Json::Value& record : Json::Parser::Parse(cached).Elements()) {
      if (record["ExecutionTime"].AsLong() < Clock::UtcSeconds()) continue;
      _notifs.push_back({record["ID"].Text(), record["Body"].Text(), record["Priority"].AsInt(),
                         record["ExecutionTime"].AsLong(), record["RaisedTime"].AsLong()});
    }
  } catch (const std::exception& exception) {
    LoggingManager::LogWarning(std::string("The notifications in flight do not read: ") + exception.what());
  }
}

// --- adding and removing

void OstrelLocalNotificationQueue::AddLocalNotifsForEventTrigger(const std::string& eventTrigger,
                                                                 int64_t timeOffset) {
  const OstrelLocalNotificationDataManager& data = App().GetLocalNofitDataManager();
  const std::vector<std::string> ids = data.GetLocalNotifIDsForEventTrigger(eventTrigger);
  if (ids.empty()) return;
  const auto batch = std::make_shared<int32_t>(1);  // not 0 before the end of this function
  for (const std::string& id : ids) {
    Remove(id);
    const LocalNotificationConfig& config = *data.GetConfigForId(id);
    if (config.enabled) AddCandidates(config, timeOffset, batch);
  }
  OnHandled(batch);
}

void OstrelLocalNotificationQueue::RemoveLocalLocalNotifsForEventTrigger(const std::string& eventTrigger) {
  for (const std::string& id : App().GetLocalNofitDataManager().GetLocalNotifIDsForEventTrigger(eventTrigger))
    Remove(id);
  OnNotificationsChanged();
}

// Also removes it from the device. For example, a well that was emptied will not be full at the old time.
void OstrelLocalNotificationQueue::Remove(std::string_view id) {
  LocalNotifications::Cancel(id);
  std::erase_if(_notifs, [id](const LocalNotificationInstance& each) { return each.ID == id; });
}

// Repeats are counted from the time at which the last one is really shown. Warnings about an event are left
// out once it has happened.
void OstrelLocalNotificationQueue::AddCandidates(const LocalNotificationConfig& config, int64_t timeOffset,
                                                 const Batch& batch) {
  const int64_t happens = Clock::UtcSeconds() + timeOffset;
  int64_t time = happens + config.scheduleOffset;
  for (int32_t i = 0; i < config.maximumSimultaneous; ++i) {
    time = FitIntoWindow(config, time);
    const bool isTooLate = config.scheduleOffset < 0 && time >= happens;
    if (!isTooLate && IsInSeason(config, time)) AddCandidate(config, i, time, batch);
    time += config.repeatInterval;
  }
}

void OstrelLocalNotificationQueue::AddCandidate(const LocalNotificationConfig& config, int32_t number,
                                                int64_t time, const Batch& batch) {
  const int32_t priority = number == 0 ? config.initialPriority : config.repeatPriority;
  const auto add = [this, id = config.ID, bodies = config.experimentBody, priority, time](int32_t variant) {
    if (variant >= 0 && variant < std::ssize(bodies))
      _notifs.push_back({id, bodies[variant], priority, time, Clock::UtcSeconds()});
  };
  if (config.experimentID.empty()) return add(0);
  ++*batch;
  const auto chosen = [this, add, batch](int32_t variant) {
    add(variant);
    OnHandled(batch);
  };
  App().GetExperimentManager().RequestCurrentVariantForExperimentDynamic(
      App().GetProfile(), config.experimentID, static_cast<int32_t>(config.experimentBody.size()),
      {this, chosen});
}

void OstrelLocalNotificationQueue::OnHandled(const Batch& batch) {
  if (--*batch == 0) OnNotificationsChanged();
}

// --- passing them to the device

// Otherwise, old notifications would take the place of new ones. Those that were added while a clock was far
// ahead would do so for years.
void OstrelLocalNotificationQueue::ForgetWhatIsOver() {
  std::erase_if(_notifs, [](const LocalNotificationInstance& each) {
    const bool isOver =
        each.ExecutionTime < Clock::UtcSeconds() || each.RaisedTime > Clock::UtcSeconds() + secondsPerDay;
    if (isOver) LocalNotifications::Cancel(each.ID);
    return isOver;
  });
}

void OstrelLocalNotificationQueue::OnNotificationsChanged() {
  ForgetWhatIsOver();
  std::ranges::stable_sort(_notifs, std::greater<>(), &LocalNotificationInstance::Priority);
  const auto limit =
      static_cast<size_t>(App().GetLocalNofitDataManager().GetMaxTotalSimultaneousLocalNotifications());
  if (limit > 0 && _notifs.size() > limit) {
    // The device may still have them from earlier. Others of the same kind are scheduled again below.
    for (size_t i = limit; i < _notifs.size(); ++i) LocalNotifications::Cancel(_notifs[i].ID);
    _notifs.resize(limit);
  }
  Cache();
  for (const LocalNotificationInstance& notification : _notifs) Schedule(notification);
}

void OstrelLocalNotificationQueue::Cache() const {
  if (_notifs.empty()) return;
  const Json::Value records = Json::Value::Array();
  for (const LocalNotificationInstance& notification : _notifs) {
    records.Append(Json::Value::Object({{"ID", notification.ID},
                                        {"Body", notification.Body},
                                        {"Priority", notification.Priority},
                                        {"ExecutionTime", notification.ExecutionTime},
                                        {"RaisedTime", notification.RaisedTime}}));
  }
  Preferences::SetString(CachedNotifStack, Json::Writer::Write(records, false));
}

// If its kind is not in the data any more, nothing is scheduled.
void OstrelLocalNotificationQueue::Schedule(const LocalNotificationInstance& notification) const {
  const LocalNotificationConfig* config = App().GetLocalNofitDataManager().GetConfigForId(notification.ID);
  if (!config) return;
  const LocalizationManager& texts = App().GetLocalizationManager();
  LocalNotifications::Schedule({.id = notification.ID,
                                .title = texts.T(config->title),
                                .body = texts.T(notification.Body),
                                .tag = config->notificationTag,
                                .channel = config->channelId,
                                .broadcast = config->broadcastID,
                                .due = notification.ExecutionTime});
}
