#pragma once

#include "game/analytics/IAnalyticsTracker.h"

// Sends counters, the player's properties and revenue to the engagement service.
class SwrveAnalyticsTracker final : public IAnalyticsTracker, public IRevenueTracker {
 public:
  using IAnalyticsTracker::TrackCustomEvent;
  void TrackCustomEvent(const EventCounter& event) override;
  void UpdateUserProperties(const Json::Value& texts) override;
  void TrackRevenue(const Revenue& revenue) override;
};
