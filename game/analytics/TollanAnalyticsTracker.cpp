#include "game/analytics/TollanAnalyticsTracker.h"

#include "game/analytics/AvroWrapper.h"
#include "game/cellar/LoggingManager.h"

void TollanAnalyticsTracker::TrackCustomEvent(const Json::Value& dataBlob) {
  if (dataBlob.IsEmpty())
    return LoggingManager::Log("TollanAnalytics blob not setup properly for this event.");
  const Json::Value event = Json::Value::Object();
  for (const auto [key, value] : dataBlob.Members()) {
    if (value.IsString() || value.IsNumber() || value.IsBoolean()) {
      event.SetItem(key, value);
    } else {
      LoggingManager::Log("missing field type for: " + std::string(key));
    }
  }
  const Ref<AvroWrapper> client = AvroWrapper::Instance();
  if (!client) return;
  client->SetIdentity(event);
  client->QueueAnalyticsEvent(event);
}
