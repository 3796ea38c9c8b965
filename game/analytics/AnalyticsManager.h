#pragma once

#include "engine/base/Tracked.h"
#include "game/analytics/SwrveAnalyticsTracker.h"

// Hands each report to the services that take it. Features go through the TrackingManager.
class AnalyticsManager : public Tracked {
 public:
  void TrackEventCounter(const EventCounter& counter) { _engagement.TrackCustomEvent(counter); }
  void TrackEventCounter2(const Json::Value&) {}  // later: TollanAnalyticsTracker
  void TrackRevenue(const Revenue& revenue) { _engagement.TrackRevenue(revenue); }
  void UpdateUserProperties(const Json::Value& texts) { _engagement.UpdateUserProperties(texts); }

 private:
  SwrveAnalyticsTracker _engagement;
};
