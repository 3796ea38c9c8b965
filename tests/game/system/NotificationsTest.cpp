#include "engine/base/Clock.h"
#include "engine/services/LocalNotifications.h"
#include "game/cellar/ServerTime.h"
#include "game/system/notifications/OstrelLocalNotificationDataManager.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "tests/game/app/AppTest.h"
#include "tests/game/data/Fixtures.h"

namespace {

constexpr int64_t hour = 3600, day = 24 * hour;

// Notifications may come only between 9:00 and 21:00.
class NotificationsTest : public AppTest {
 protected:
  NotificationsTest() {
    setenv("TZ", "Europe/Berlin", 1);
    tzset();
    LocalNotifications::Reload();
    Start();
    ServerTime::Now = midnight + 5 * day;  // the server's clock is ahead of the device's
    Clock::SetUtcMilliseconds(midnight * 1000);
  }
  ~NotificationsTest() override {
    Clock::SetUtcMilliseconds(std::nullopt);
    unsetenv("TZ");
    tzset();
  }

  void Use(const std::string& kinds, int32_t limit = 0) {
    files["LocalNotifs"] = R"({"MaxTotalSimultaneousLocalNotifications": )" + std::to_string(limit) +
                           R"(, "LocalNotifs": [)" + kinds + "]}";
    files["AndroidNotificationChannels"] = R"({"notificationChannels": [{"id": "news"}]})";
    App().GetLocalNofitDataManager().ReloadData(files.Loader());
  }
  static std::string Kind(const std::string& id, const std::string& more) {
    return R"({"ID": ")" + id + R"(", "Enabled": true, "EventTrigger": ")" + id +
           R"(", "EndTime": -1, "StartWindowLocalTime": "09:00", "EndWindowLocalTime": "2020-01-01 21:00",
              "MaximumSimultaneous": 1, "Title": "tf_okay", "ExperimentBody": ["tf_okay"]
              )" +
           more + "}";
  }
  // When the pending notifications are due, in hours from midnight in Berlin, in winter.
  static std::vector<double> Due() {
    std::vector<double> due;
    for (const auto& notification : LocalNotifications::Pending())
      due.push_back(static_cast<double>(notification.due - midnight) / hour);
    return due;
  }

  static constexpr int64_t midnight = 1800054000;  // 2027-01-16 00:00 in Berlin
  TestFiles files;
};

TEST_F(NotificationsTest, TheyComeWhileThePlayerIsAwake) {
  Use(Kind("drip", "") + "," +
      Kind("again", R"(, "MaximumSimultaneous": 3, "RepeatInterval": 36000, "ScheduleOffset": 3600)") + "," +
      Kind("ends", R"(, "ScheduleOffset": -7200)"));
  OstrelLocalNotificationQueue& queue = App().GetLocalNofitQueue();
  const struct {
    double offset, due;
  } cases[] = {{3, 9}, {9, 9}, {12.5, 12.5}, {21, 21}, {21.5, 33}, {183 * 24 + 12, 183 * 24 + 12}};
  for (const auto& each : cases) {
    queue.AddLocalNotifsForEventTrigger("drip", static_cast<int64_t>(each.offset * hour));
    EXPECT_EQ(Due(), std::vector{each.due}) << "for " << each.offset;
  }
  queue.RemoveLocalLocalNotifsForEventTrigger("drip");
  queue.AddLocalNotifsForEventTrigger("again", 0);
  EXPECT_EQ(Due(), (std::vector<double>{9, 19, 33}));
  queue.RemoveLocalLocalNotifsForEventTrigger("again");

  for (const auto& [end, due] : {std::pair(23.5, std::vector<double>()), {9.5, {9}}, {15, {13}}}) {
    queue.AddLocalNotifsForEventTrigger("ends", static_cast<int64_t>(end * hour));
    EXPECT_EQ(Due(), due) << "for an end at " << end;
  }
}

TEST_F(NotificationsTest, TheMostImportantOnesAreKeptOverARestart) {
  Use(Kind("small", R"(, "InitialPriority": 1)") + "," + Kind("great", R"(, "InitialPriority": 9)") + "," +
          Kind("late", R"(, "InitialPriority": 5)") + R"(, {"ID": "broken", "EventTrigger": "small"})",
      2);
  for (const char* trigger : {"small", "late", "great", "unknown"})
    App().GetLocalNofitQueue().AddLocalNotifsForEventTrigger(trigger, 10 * hour);
  for (const char* id : {"small", "late", "great"}) LocalNotifications::Cancel(id);
  App().GetLocalNofitQueue().Setup();
  App().GetLocalNofitQueue().RemoveLocalLocalNotifsForEventTrigger("small");
  std::vector<std::string> ids;
  for (const auto& notification : LocalNotifications::Pending()) ids.push_back(notification.id);
  EXPECT_EQ(ids, (std::vector<std::string>{"great", "late"}));
  LocalNotifications::Reload();
  EXPECT_EQ(LocalNotifications::Pending().size(), 2) << "the device has written them down";
}

TEST_F(NotificationsTest, WhatIsOverOrWasRaisedByAWrongClockMakesRoom) {
  Use(Kind("small", R"(, "InitialPriority": 1)") + "," + Kind("great", R"(, "InitialPriority": 9)"), 1);
  OstrelLocalNotificationQueue& queue = App().GetLocalNofitQueue();
  for (const int64_t then : {midnight - 9 * day, midnight + 900 * day}) {
    Clock::SetUtcMilliseconds(then * 1000);
    queue.AddLocalNotifsForEventTrigger("great", 10 * hour);
    Clock::SetUtcMilliseconds(midnight * 1000);
    queue.AddLocalNotifsForEventTrigger("small", 10 * hour);
    EXPECT_EQ(Due(), std::vector{10.0}) << "after " << then;
  }
}

TEST_F(NotificationsTest, AnOccasionForWhichNoneIsWrittenIsWarnedOf) {
  std::vector<LogKind> logged;
  const Log::Listener listener([&](const auto&, const auto&, LogKind kind) { logged.push_back(kind); });
  Log::Listen(listener);
  App().GetLocalNofitQueue().AddLocalNotifsForEventTrigger("unknown", 0);
  Log::Unlisten(listener);
  EXPECT_EQ(logged, std::vector{LogKind::Warning}) << "an error would come up as a pop-up";
}

}  // namespace
