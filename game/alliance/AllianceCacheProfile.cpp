#include "game/alliance/AllianceCacheProfile.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

namespace {

EventManager& Events() {
  return App().GetEventManager();
}

template <class T>
void Update(T& field, T value, EventName<> event) {
  if (std::exchange(field, value) != value) Events().QueueEvent(event);
}

}  // namespace

void AllianceCacheProfile::UpdateData(const Json::Value& badging) {
  if (badging.IsEmpty()) {
    _allianceID.clear();
    _isInAlliance = false;
    return;
  }
  Update(_allianceID, badging["AllianceId"].Text(), AllianceIDCacheProfileUpdatedEvent);
  _allianceName = badging["AllianceName"].Text();
  Update(_isInAlliance, badging["InAlliance"].AsBoolean(), IsAllianceCacheProfileUpdatedEvent);
  Update(_justJoined, badging["JustJoinedAlliance"].AsBoolean(), JustJoinedAllianceCacheProfileUpdatedEvent);
  Update(_justRejected, badging["JustRejectedByAlliance"].AsBoolean(),
         JustRejectedByAllianceCacheProfileUpdatedEvent);
  TrackingManager::Current().UpdateAllianceUserProperties(_isInAlliance);
}

// This data is newer than the hub's reply, which may not know what the player has just done.
void AllianceCacheProfile::UpdateData(AllianceUserData data) {
  Update(_allianceID, data.allianceId, AllianceIDCacheProfileUpdatedEvent);
  Update(_isInAlliance, data.inAlliance, IsAllianceCacheProfileUpdatedEvent);
  if (!_isInAlliance) UpdateRequests(0);
  _userData = std::move(data);
}

void AllianceCacheProfile::UpdateRequests(const Json::Value& reply) {
  if (reply["numRequests"].IsInteger()) UpdateRequests(reply["numRequests"].AsInt());
}

void AllianceCacheProfile::UpdateRequests(int32_t count) {
  _numRequests = count;
  Events().QueueEvent(UpdateAllianceRequestValue, count);
}

void AllianceCacheProfile::JustJoinedAllianceFlagSeen() {
  if (!_justJoined) return;
  TrackingManager::Current().TrackAllianceJoinSuccess();
  Update(_justJoined, false, JustJoinedAllianceCacheProfileUpdatedEvent);
}

void AllianceCacheProfile::JustRejectedByAllianceFlagSeen() {
  Update(_justRejected, false, JustRejectedByAllianceCacheProfileUpdatedEvent);
}
