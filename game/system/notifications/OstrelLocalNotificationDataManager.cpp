#include "game/system/notifications/OstrelLocalNotificationDataManager.h"

#include "engine/services/LocalNotifications.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<OstrelLocalNotificationDataManager> notifications(
    {.loadData = &OstrelLocalNotificationDataManager::ReloadData,
     .tearDown = &OstrelLocalNotificationDataManager::Teardown});

OstrelLocalNotificationDataManager& OstrelApp::GetLocalNofitDataManager() const {
  return notifications.Of(*this);
}

static Json::Value Read(const DataFile& file) {
  return ReadDataFile(file, "Unable to load " + file.name + " file: ");
}

void OstrelLocalNotificationDataManager::ReloadData(const DataLoader& load) {
  load(Files::localNotifsFile, {this, &OstrelLocalNotificationDataManager::OnNotifsLoaded});
  load(Files::androidNotificationChannels, {this, &OstrelLocalNotificationDataManager::OnChannelsLoaded});
}

// Leaves out invalid entries.
void OstrelLocalNotificationDataManager::OnNotifsLoaded(const DataFile& file) {
  const Json::Value data = Read(file);
  _maxTotalSimultaneousLocalNotifications = data["MaxTotalSimultaneousLocalNotifications"].AsInt();
  if (data.IsNull()) return;
  _notifs.clear();
  for (const Json::Value& config : data["LocalNotifs"].Elements()) {
    try {
      _notifs.emplace_back(config);
    } catch (const std::exception& exception) {
      LoggingManager::LogError("The notification \"" + config["ID"].Text() +
                               "\" does not read: " + exception.what());
    }
  }
}

void OstrelLocalNotificationDataManager::OnChannelsLoaded(const DataFile& file) {
  const Json::Value data = Read(file);
  for (const Json::Value& group : data["notificationChannelGroups"].Elements())
    LocalNotifications::CreateGroup(group["groupId"].Text(), group["groupName"].Text());
  for (const Json::Value& channel : data["notificationChannels"].Elements())
    LocalNotifications::CreateChannel(channel);
}

std::vector<std::string> OstrelLocalNotificationDataManager::GetLocalNotifIDsForEventTrigger(
    std::string_view eventTrigger) const {
  std::vector<std::string> ids;
  for (const LocalNotificationConfig& config : _notifs) {
    if (config.eventTrigger == eventTrigger) ids.push_back(config.ID);
  }
  if (ids.empty())
    LoggingManager::LogWarning("Local notification eventTrigger " + std::string(eventTrigger) +
                               " sent, but not local notifications are configured in data to use it");
  return ids;
}

const LocalNotificationConfig* OstrelLocalNotificationDataManager::GetConfigForId(std::string_view id) const {
  const auto found = std::ranges::find(_notifs, id, &LocalNotificationConfig::ID);
  return found == _notifs.end() ? nullptr : &*found;
}
