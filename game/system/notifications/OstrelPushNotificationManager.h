#pragma once

#include "engine/services/Engagement.h"

// What the player has tapped on outside of the game waits here until the game can lead there.
class OstrelPushNotificationManager final : public Tracked, public IEngagementPushListener {
 public:
  void Teardown() { _notifs.clear(); }

  void OnOpenedFromPushNotification(const Json::Value& payload) override { _notifs.push_back(payload); }
  bool HandleQueuedNotifications();  // follows their links; false if nothing waited

 private:
  std::vector<Json::Value> _notifs;
};
