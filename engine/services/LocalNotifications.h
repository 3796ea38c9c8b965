#pragma once

#include "json/Value.h"

// What the device shows its owner at a later time, also while the game is closed. The device's own writes
// down what it would show, and when, in a file of the data folder.
class LocalNotifications {
 public:
  struct Notification {
    std::string id;
    std::string title, body, tag, channel;
    int32_t broadcast = 0;
    int64_t due = 0;  // in Unix seconds
  };

  // In place of the one of that id and time. Of very many the earliest are kept.
  static void Schedule(Notification notification);
  static void Cancel(std::string_view id);
  static const std::vector<Notification>&
  Pending();  // the earliest first; those that are past have been shown

  // Where they are posted. A channel is described by the members "id", "name" and "groupId".
  static void CreateGroup(const std::string& id, const std::string& name);
  static void CreateChannel(const Json::Value& channel);

  // Forgets what is in memory; the next use reads the file of the device's present data folder.
  static void Reload();
};
