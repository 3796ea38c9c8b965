#pragma once

#include "game/data/records/MissionPrototype.h"
#include "json/Enum.h"

// How far the player is with one mission.
class MissionInstance {
 public:
  JSON_MEMBER_ENUM(MissionState, Locked, Active, Collectable, Finished);

  struct GoalProgress {
    int32_t current = 0;
    int64_t target = 0;
  };

  // An unknown state is read as Locked, and is logged.
  void Load(const std::string& protoId, const Json::Value& record);

  std::string ProtoID;
  MissionState State = MissionState::Locked;
  int64_t StateChangeTimestamp = 0;

  std::shared_ptr<const MissionPrototype> GetPrototype(const ProtoDBManager& protoDB) const;  // may be null
  bool IsLimitedTime(const ProtoDBManager& protoDB) const;
  int64_t GetSecondsRemaining(const ProtoDBManager& protoDB) const;  // below 0 once the time is up
  bool HasExpired(const ProtoDBManager& protoDB) const {
    return IsLimitedTime(protoDB) && GetSecondsRemaining(protoDB) <= 0;
  }
  std::vector<GoalProgress> GetGoalProgress(const ProtoDBManager& protoDB) const;
  struct TotalProgress {
    int64_t current = 0;
    int64_t total = 0;
  };
  TotalProgress GetTotalGoalProgress(const ProtoDBManager& protoDB) const;

 private:
  std::vector<int32_t> _storedGoalProgress;  // in the order of the design's goals
};
