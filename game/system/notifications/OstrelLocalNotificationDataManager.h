#pragma once

#include "game/cellar/DataLoader.h"
#include "game/system/notifications/LocalNotificationConfig.h"

// All kinds of notifications, and the device's channels for them.
class OstrelLocalNotificationDataManager final : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Teardown() { _notifs.clear(); }

  std::vector<std::string> GetLocalNotifIDsForEventTrigger(std::string_view eventTrigger) const;
  const LocalNotificationConfig* GetConfigForId(std::string_view id) const;  // null if there is none
  // For all kinds together; 0: no limit.
  int32_t GetMaxTotalSimultaneousLocalNotifications() const {
    return _maxTotalSimultaneousLocalNotifications;
  }

 private:
  void OnNotifsLoaded(const DataFile& file);
  void OnChannelsLoaded(const DataFile& file);

  std::vector<LocalNotificationConfig> _notifs;
  int32_t _maxTotalSimultaneousLocalNotifications = 0;
};
