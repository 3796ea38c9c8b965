#pragma once

#include "game/analytics/IAnalyticsTracker.h"

// Tells the engagement service of counters, of the player's properties and of revenue.
class SwrveAnalyticsTracker final : public IAnalyticsTracker, public IRevenueTracker {
 public:
  using IAnalyticsTracker::TrackCustomEvent;
  void TrackCustomEvent(const EventCounter& event) override;
  void UpdateUserProperties(const Json::Value& texts) override;
  void TrackRevenue(const Revenue& revenue) override;
};
