#pragma once

#include "engine/services/Engagement.h"

// Keeps notifications that the player tapped on outside the game, until the game can open their links.
class OstrelPushNotificationManager final : public Tracked, public IEngagementPushListener {
 public:
  void Teardown() { _notifs.clear(); }

  void OnOpenedFromPushNotification(const Json::Value& payload) override { _notifs.push_back(payload); }
  bool HandleQueuedNotifications();  // opens their links; false if there were none

 private:
  std::vector<Json::Value> _notifs;
};
