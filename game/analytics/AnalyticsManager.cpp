#include "game/analytics/AnalyticsManager.h"

#include "engine/base/Crypto.h"
#include "engine/device/Device.h"
#include "game/analytics/SwrveAnalyticsTracker.h"
#include "game/analytics/TollanAnalyticsTracker.h"
#include "game/common/Managed.h"

static const Managed<AnalyticsManager> managed({.madeAnew = true});

Ref<AnalyticsManager> OstrelApp::GetAnalyticsManager() const {
  return managed.Find(*this);
}

AnalyticsManager::AnalyticsManager() {
  const auto engagement = std::make_shared<SwrveAnalyticsTracker>();
  _analyticsTrackers = {engagement, std::make_shared<TollanAnalyticsTracker>()};
  _revenueTrackers = {engagement};
}

void AnalyticsManager::TrackEventCounter(const EventCounter& counter) {
  for (const auto& tracker : _analyticsTrackers) tracker->TrackCustomEvent(counter);
}

void AnalyticsManager::TrackEventCounter2(const Json::Value& dataBlob) {
  for (const auto& tracker : _analyticsTrackers) tracker->TrackCustomEvent(dataBlob);
}

void AnalyticsManager::TrackRevenue(const Revenue& revenue) {
  for (const auto& tracker : _revenueTrackers) tracker->TrackRevenue(revenue);
}

void AnalyticsManager::UpdateUserProperties(const Json::Value& texts) {
  for (const auto& tracker : _analyticsTrackers) tracker->UpdateUserProperties(texts);
}

std::string AnalyticsManager::GetAnalyticsID() {
  return Crypto::Sha1Text("analytics-" + Device::Identifier());
}
