#include "game/data/records/ScriptedBattleRewardsPrototype.h"

static const Json::Registered<ScriptedBattleRewardsPrototype> registered;

void ScriptedBattleRewardsPrototype::Describe(Type<ScriptedBattleRewardsPrototype>& type) {
  using Names = std::array<const char*, MaxRewards>;
  static constexpr Names types{"RewardType1", "RewardType2", "RewardType3", "RewardType4"};
  static constexpr Names ids{"RewardId1", "RewardId2", "RewardId3", "RewardId4"};
  static constexpr Names amounts{"RewardAmount1", "RewardAmount2", "RewardAmount3", "RewardAmount4"};

  type.Base<Prototype>();
  JSON_FIELDS(ScriptedBattleRewardsPrototype, ScriptedBattleId);
  for (size_t i = 0; i < MaxRewards; ++i) {
    type.Field(types[i], &ScriptedBattleRewardsPrototype::RewardTypes, i);
    type.Field(ids[i], &ScriptedBattleRewardsPrototype::RewardIDs, i);
    type.Field(amounts[i], &ScriptedBattleRewardsPrototype::RewardAmounts, i);
  }
}
