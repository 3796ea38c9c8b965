#pragma once

#include "engine/base/Tracked.h"
#include "game/analytics/IAnalyticsTracker.h"

// Hands each report to the trackers of the services that take it. Features go through the TrackingManager.
class AnalyticsManager : public Tracked {
 public:
  AnalyticsManager();

  void TrackEventCounter(const EventCounter& counter);
  void TrackEventCounter2(const Json::Value& dataBlob);  // a publisher event
  void TrackRevenue(const Revenue& revenue);
  void UpdateUserProperties(const Json::Value& texts);
  static std::string GetAnalyticsID();  // who this device is to the publisher; requests carry it

 private:
  std::vector<std::shared_ptr<IAnalyticsTracker>> _analyticsTrackers;
  std::vector<std::shared_ptr<IRevenueTracker>> _revenueTrackers;
};
