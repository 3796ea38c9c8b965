#pragma once

#include "json/Value.h"

class ProtoDBManager;

// A place on the arena's map that a player's team holds: for how much longer, and when it can be taken again.
class PvPNodeInstance {
 public:
  // A node that is missing from the design has no cool-down, and is logged.
  void Load(const Json::Value& record, const ProtoDBManager& protoDB);

  std::string ConquestStateID;
  std::string UserId;
  std::string CampaignId;
  std::string NodeId;
  std::string MapId;
  int32_t PlayerLevel = 0;
  int64_t GraceTimeLeft = 0;
  bool Paused = false;
  bool CountdownActive = false;
  bool Harvesting = false;
  bool Abandoned = false;
  int64_t TimePassed = 0;  // of NodeHarvestTime, up to LastUpdated
  int64_t NodeHarvestTime = 0;
  int32_t SuperteamId = 0;
  int64_t LastUpdated = 0;
  int64_t LastModified = 0;
  std::string MatchmakingBand;
  int64_t cooldownTime = -1;

  void UpdateCooldownTime(const ProtoDBManager& protoDB);
  int64_t GetTimeLeft() const;
  int64_t GetCooldownLeft() const;

 private:
  std::optional<int64_t> FindCooldownTime(const ProtoDBManager& protoDB) const;
};
