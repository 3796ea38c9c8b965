#pragma once

#include "game/analytics/IAnalyticsTracker.h"

// Queues publisher events for the publisher's event service.
class TollanAnalyticsTracker final : public IAnalyticsTracker {
 public:
  using IAnalyticsTracker::TrackCustomEvent;
  void TrackCustomEvent(const Json::Value& dataBlob) override;
};
