#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattleRewardsPrototype;

// The same for all battles against opponents of one strength, where the battle itself says nothing.
class MatchmakingBandPrototype : public Prototype {
 public:
  Lower<Id<ScriptedBattleRewardsPrototype>> RestorationLootTableSummary;
  Lower<Id<ScriptedBattleRewardsPrototype>> BattleVictoryRewardSummary;
  int64_t CooldownAfterAbandon = 0;  // seconds
  int64_t ShieldCooldownAfterResume = 0;
  int64_t NodeHarvestTime = 0;
  int32_t BattleCostStamina = 0;
  int32_t MaxLootTableRolls = 0;

  static void Describe(Type<MatchmakingBandPrototype>& type);
};
