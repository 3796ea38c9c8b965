#pragma once

#include "server/Controller.h"

// Missions are numbered from 1970 on, so that all alliances have the same one.
class AllianceTimetable {
 public:
  explicit AllianceTimetable(const Call& call)
      : length(Design(call)["Hours"].AsLong() * 3600),
        now(length > 0 ? call.now / length : 0),
        _perRanking(Design(call)["MissionsInARanking"].AsLong()) {}

  static Json::Value Design(const Call& call) { return call.content.Table("AllianceMissions"); }
  static Json::Value MissionAt(const Call& call, int64_t number) {
    const Json::Value missions = Design(call)["Missions"];
    return missions[static_cast<int32_t>(number % missions.Size())];
  }

  int64_t Begin(int64_t number) const { return number * length; }
  int64_t FirstOfRanking(int64_t number) const { return number - number % _perRanking; }
  int64_t LastOfRanking(int64_t number) const { return FirstOfRanking(number) + _perRanking - 1; }
  int64_t EndOfRanking() const { return Begin(FirstOfRanking(now) + _perRanking); }

  const int64_t length, now;

 private:
  const int64_t _perRanking;
};
