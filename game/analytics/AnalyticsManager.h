#pragma once

#include "engine/base/Tracked.h"
#include "game/analytics/IAnalyticsTracker.h"

// Passes each report to the trackers of the services that use it. Features call TrackingManager instead.
class AnalyticsManager : public Tracked {
 public:
  AnalyticsManager();

  void TrackEventCounter(const EventCounter& counter);
  void TrackEventCounter2(const Json::Value& dataBlob);  // a publisher event
  void TrackRevenue(const Revenue& revenue);
  void UpdateUserProperties(const Json::Value& texts);
  static std::string GetAnalyticsID();  // identifies this device to the publisher; requests contain it

 private:
  std::vector<std::shared_ptr<IAnalyticsTracker>> _analyticsTrackers;
  std::vector<std::shared_ptr<IRevenueTracker>> _revenueTrackers;
};
