#pragma once

#include "server/Alliances.h"

// The points that alliances have earned in their missions by winning battles.
class AlliancePoints {
 public:
  struct Standing {
    std::string alliance;
    int64_t score = 0;
  };

  struct Helper {
    std::string account;
    int64_t points = 0;
  };

  AlliancePoints(const Call& call, Alliances& alliances) : _call(call), _alliances(alliances) {}

  int64_t Stored(const std::string& alliance, const std::string& account, int64_t mission) const;
  int64_t Of(const std::string& alliance, const std::string& account, int64_t mission) const;  // rivals, too
  int64_t OfAll(const std::string& alliance, int64_t mission) const;
  std::vector<Helper> Helpers(const std::string& alliance, int64_t mission) const;  // highest points first
  // The reward for this many points among these helpers. Equal points get equal rewards.
  Json::Value RewardFor(int64_t points, const std::vector<Helper>& helpers) const;
  int64_t InRanking(const std::string& alliance, int64_t lastMission) const;  // also of one that is closed
  std::vector<Standing> Standings(int64_t lastMission) const;  // in that mission's ranking, best first

  void Add(const std::string& alliance, const std::string& account, int64_t mission, int64_t points) const;
  void KeepOf(const std::string& rival) const;  // before the rival leaves

 private:
  const Call& _call;
  Alliances& _alliances;
};
