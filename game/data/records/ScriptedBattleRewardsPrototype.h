#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattlePrototype;

// Up to four rewards that a battle or a mission shows. The same index in all three lists belongs to the same
// reward. If its type is empty, there is none.
class ScriptedBattleRewardsPrototype : public Prototype {
 public:
  static constexpr int32_t MaxRewards = 4;

  Lower<Id<ScriptedBattlePrototype>> ScriptedBattleId;
  std::array<std::string, MaxRewards> RewardTypes;
  std::array<ItemId, MaxRewards> RewardIDs;
  std::array<int64_t, MaxRewards> RewardAmounts{};

  static void Describe(Type<ScriptedBattleRewardsPrototype>& type);
};
