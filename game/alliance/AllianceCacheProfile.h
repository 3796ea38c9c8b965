#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/cellar/Event.h"

// What the game knows about the player's alliance between two replies of the server. It is updated every time
// the player comes home.
class AllianceCacheProfile : public Tracked {
 public:
  static constexpr EventName<> AllianceIDCacheProfileUpdatedEvent{"AllianceIDCacheProfileUpdated"};
  static constexpr EventName<> IsAllianceCacheProfileUpdatedEvent{"IsAllianceCacheProfileUpdated"};
  static constexpr EventName<> JustJoinedAllianceCacheProfileUpdatedEvent{
      "JustJoinedAllianceCacheProfileUpdated"};
  static constexpr EventName<> JustRejectedByAllianceCacheProfileUpdatedEvent{
      "JustRejectedByAllianceCacheProfileUpdated"};
  static constexpr EventName<int32_t> UpdateAllianceRequestValue{"UpdateAllianceRequestValue"};

  bool IsInAlliance() const { return _isInAlliance; }
  const std::string& AllianceID() const { return _allianceID; }
  const std::string& AllianceName() const { return _allianceName; }  // as of the last return home
  // True until the player has been told.
  bool JustJoinedAlliance() const { return _justJoined; }
  bool JustRejectedByAlliance() const { return _justRejected; }
  int32_t NumRequests() const { return _numRequests; }  // requests that the player may answer
  const std::optional<AllianceUserData>& UserData() const { return _userData; }

  void UpdateData(const Json::Value& badging);  // from the hub's reply
  void UpdateData(AllianceUserData data);
  void UpdateRequests(const Json::Value& reply);  // if the reply has a count
  void UpdateRequests(int32_t count);
  void JustJoinedAllianceFlagSeen();
  void JustRejectedByAllianceFlagSeen();

 private:
  bool _isInAlliance = false, _justJoined = false, _justRejected = false;
  std::string _allianceID, _allianceName;
  int32_t _numRequests = 0;
  std::optional<AllianceUserData> _userData;
};
