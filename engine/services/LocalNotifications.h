#pragma once

#include "json/Value.h"

// Notifications that the device shows at a later time, even while the game is closed. The built-in version
// only writes them to a file in the data folder, with their times.
class LocalNotifications {
 public:
  struct Notification {
    std::string id;
    std::string title, body, tag, channel;
    int32_t broadcast = 0;
    int64_t due = 0;  // in Unix seconds
  };

  // Replaces a notification with the same id and time. If there are too many, only the earliest are kept.
  static void Schedule(Notification notification);
  static void Cancel(std::string_view id);
  static const std::vector<Notification>& Pending();  // the earliest first, without those that are past

  // Where notifications are posted. A channel has the members "id", "name" and "groupId".
  static void CreateGroup(const std::string& id, const std::string& name);
  static void CreateChannel(const Json::Value& channel);

  // Clears the memory. The next use reads the file in the current data folder.
  static void Reload();
};
