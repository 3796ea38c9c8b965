#pragma once

#include "game/cellar/DataLoader.h"
#include "game/system/notifications/LocalNotificationConfig.h"

// Which notifications there are, and the channels of the device to which they go.
class OstrelLocalNotificationDataManager final : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Teardown() { _notifs.clear(); }

  std::vector<std::string> GetLocalNotifIDsForEventTrigger(std::string_view eventTrigger) const;
  const LocalNotificationConfig* GetConfigForId(std::string_view id) const;  // null if there is none
  // Of all kinds together; 0 for no limit.
  int32_t GetMaxTotalSimultaneousLocalNotifications() const {
    return _maxTotalSimultaneousLocalNotifications;
  }

 private:
  void OnNotifsLoaded(const DataFile& file);
  void OnChannelsLoaded(const DataFile& file);

  std::vector<LocalNotificationConfig> _notifs;
  int32_t _maxTotalSimultaneousLocalNotifications = 0;
};
