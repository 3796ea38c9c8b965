#include "game/profile/MissionInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/ProtoDBManager.h"
#include "json/Converter.h"

void MissionInstance::Load(const std::string& protoId, const Json::Value& record) {
  ProtoID = protoId;
  const std::optional<int32_t> state = EnumTableOf(MissionState()).Read(record["state"].View());
  if (!state) {
    LoggingManager::LogWarning("The mission " + protoId + " is in the unknown state \"" +
                               record["state"].Text() + "\"");
  }
  State = static_cast<MissionState>(state.value_or(0));
  StateChangeTimestamp = record["stateChangeTimestamp"].AsLong();
  _storedGoalProgress = Json::Converter::AsIntList(record["storedGoalProgress"]);
}

std::shared_ptr<const MissionPrototype> MissionInstance::GetPrototype(const ProtoDBManager& protoDB) const {
  return protoDB.GetPrototype<MissionPrototype>(ProtoID);
}

bool MissionInstance::IsLimitedTime(const ProtoDBManager& protoDB) const {
  const auto design = GetPrototype(protoDB);
  return design && design->Duration != -1;
}

int64_t MissionInstance::GetSecondsRemaining(const ProtoDBManager& protoDB) const {
  if (!IsLimitedTime(protoDB)) return 0;
  return StateChangeTimestamp + GetPrototype(protoDB)->Duration * 3600 - ServerTime::Now;
}

std::vector<MissionInstance::GoalProgress> MissionInstance::GetGoalProgress(
    const ProtoDBManager& protoDB) const {
  std::vector<GoalProgress> progress;
  const auto design = GetPrototype(protoDB);
  if (!design) return progress;
  for (size_t i = 0; i < std::min(_storedGoalProgress.size(), design->Goals.size()); ++i) {
    progress.push_back({_storedGoalProgress[i], design->Goals[i].Count});
  }
  return progress;
}

MissionInstance::TotalProgress MissionInstance::GetTotalGoalProgress(const ProtoDBManager& protoDB) const {
  TotalProgress sum;
  for (const GoalProgress& goal : GetGoalProgress(protoDB)) {
    sum.current += goal.current;
    sum.total += goal.target;
  }
  return sum;
}
