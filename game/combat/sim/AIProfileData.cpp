#include "game/combat/sim/AIProfileData.h"

#include "engine/base/Random.h"
#include "game/app/LoggingManager.h"
#include "json/Converter.h"

void AIProfileData::ReloadData(const Json::Value& jsonRoot) {
  _aiProfileTable.clear();
  for (const auto& [name, sets] : jsonRoot.Members()) {
    AIProfileEntry& entry = _aiProfileTable[name];
    if (sets.Size() == 0) continue;
    std::vector<int64_t> numbers = Json::Converter::AsLongList(sets[0]);
    numbers.resize(entry.weights.size() + 1);
    std::copy_n(numbers.begin(), entry.weights.size(), entry.weights.begin());
    entry.optimal = numbers.back();
  }
}

AIProfileResultData AIProfileData::EvaluateAIProfile(std::string_view name, const AIProfileMask& mask) const {
  if (!_aiProfileTable.contains(name)) {
    LoggingManager::LogWarning("There is no AI profile \"" + std::string(name) + "\"");
    return {};
  }
  const AIProfileEntry& entry = _aiProfileTable.at(name);
  PerMoveKind<int64_t> weights = entry.weights;
  for (size_t i = 0; i < weights.size(); ++i) weights[i] *= mask[i];
  int64_t total = 0;
  for (const int64_t weight : weights) total += weight;

  AIProfileResultData result;
  // A real number from 1 to the total, cut off: the first kind comes up a little less than its share.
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
