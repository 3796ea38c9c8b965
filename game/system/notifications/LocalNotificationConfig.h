#pragma once

#include "json/Value.h"

// A kind of notification, as described in the data: what triggers it, how often it repeats, and its texts.
struct LocalNotificationConfig {
  static constexpr int64_t noEnd = -1;

  LocalNotificationConfig() = default;
  explicit LocalNotificationConfig(const Json::Value& data);  // throws if its hours are unreadable

  std::string ID;
  bool enabled = false;
  std::string eventTrigger;
  int64_t scheduleOffset = 0, repeatInterval = 0;  // in seconds
  int32_t maximumSimultaneous = 0;                 // including repeats
  int32_t initialPriority = 0, repeatPriority = 0;
  int64_t startTimestamp = 0, endTimestamp = 0;
  int32_t startWindow = 0, endWindow = 0;  // when it may be shown, in seconds since midnight, local time
  std::string notificationTag;
  int32_t broadcastID = 0, badgeNumber = 0;
  std::string title;         // a text id, like the bodies
  std::string experimentID;  // its variant selects the body; "" for the first one
  std::vector<std::string> experimentBody;
  std::string channelId;
};
