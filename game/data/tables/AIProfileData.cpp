#include "game/data/tables/AIProfileData.h"

#include "engine/base/Random.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/Points.h"
#include "json/Converter.h"

static AIProfileData::AIProfileEntry ReadEntry(const Json::Value& record) {
  AIProfileData::AIProfileEntry entry;
  std::vector<int64_t> numbers = Json::Converter::AsLongList(record);
  numbers.resize(entry.weights.size() + 1);
  std::transform(numbers.begin(), std::prev(numbers.end()), entry.weights.begin(), LimitPoints);
  entry.optimal = numbers.back();
  return entry;
}

void AIProfileData::ReloadData(const Json::Value& jsonRoot) {
  _aiProfileTable.clear();
  for (const auto& [name, sets] : jsonRoot.Members()) {
    std::vector<AIProfileEntry>& entries = _aiProfileTable[name];
    for (const Json::Value& set : sets.Elements()) entries.push_back(ReadEntry(set));
  }
}

std::vector<std::string> AIProfileData::MemberNames() const {
  std::vector<std::string> names;
  for (const auto& [name, entries] : _aiProfileTable) names.push_back(name);
  return names;
}

const std::vector<AIProfileData::AIProfileEntry>* AIProfileData::GetAIProfileEntryListByName(
    std::string_view name) const {
  const auto profile = _aiProfileTable.find(name);
  return profile == _aiProfileTable.end() ? nullptr : &profile->second;
}

AIProfileResultData AIProfileData::EvaluateAIProfile(std::string_view name, AISet aiSet,
                                                     const AIProfileMask& mask) const {
  const std::vector<AIProfileEntry>* entries = GetAIProfileEntryListByName(name);
  if (!entries || static_cast<size_t>(aiSet) >= entries->size()) {
    LoggingManager::LogWarning("There is no AI profile \"" + std::string(name) + "\"");
    return {};
  }
  const AIProfileEntry& entry = (*entries)[static_cast<size_t>(aiSet)];
  PerMoveKind<int64_t> weights = entry.weights;
  for (size_t i = 0; i < weights.size(); ++i) weights[i] *= mask[i];
  int64_t total = 0;
  for (const int64_t weight : weights) total += weight;

  AIProfileResultData result;
  // The number from 1 to the total is rounded down, so the last kind gets a little less than its share.
  auto roll = static_cast<int64_t>(Random::Range(1.0f, static_cast<float>(total)));
  for (size_t i = 0; i < weights.size(); ++i) {
    if (roll <= weights[i]) {
      result.moveType = static_cast<AbilityMoveType>(i);
      break;
    }
    roll -= weights[i];
  }
  result.optimal = entry.optimal >= Random::Range(1, 100);
  return result;
}
