#include "game/system/notifications/OstrelPushNotificationManager.h"

#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/ui/framework/flow/OutsideLink.h"

static const Managed<OstrelPushNotificationManager> managed(
    {.tearDown = &OstrelPushNotificationManager::Teardown});

OstrelPushNotificationManager& OstrelApp::GetPushNotifManager() const {
  return managed.Of(*this);
}

static const SkyholmReturnPopup popup(SkyholmReturnPopup::PushNotifications,
                                      [] { return App().GetPushNotifManager().HandleQueuedNotifications(); });

bool OstrelPushNotificationManager::HandleQueuedNotifications() {
  bool any = false;
  for (const Json::Value& notification : std::exchange(_notifs, {})) {
    const std::string url = notification["url"].Text();
    if (!url.empty()) OutsideLink::Open(url);
    any = any || !url.empty();
  }
  return any;
}
