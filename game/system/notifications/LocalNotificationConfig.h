#pragma once

#include "json/Value.h"

// A kind of notification, as the data describe it: on what it is scheduled, how often, and what it says.
struct LocalNotificationConfig {
  static constexpr int64_t noEnd = -1;

  LocalNotificationConfig() = default;
  explicit LocalNotificationConfig(const Json::Value& data);  // throws if its hours do not read

  std::string ID;
  bool enabled = false;
  std::string eventTrigger;
  int64_t scheduleOffset = 0, repeatInterval = 0;  // in seconds
  int32_t maximumSimultaneous = 0;                 // with its repeats
  int32_t initialPriority = 0, repeatPriority = 0;
  int64_t startTimestamp = 0, endTimestamp = 0;
  int32_t startWindow = 0, endWindow = 0;  // the hours in which it may come, as seconds of the local day
  std::string notificationTag;
  int32_t broadcastID = 0, badgeNumber = 0;
  std::string title;         // a text id, as the bodies
  std::string experimentID;  // whose variant chooses the body; "" for the first one
  std::vector<std::string> experimentBody;
  std::string channelId;
};
