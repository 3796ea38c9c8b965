#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattleRewardsPrototype;

// Like PvPBattlePrototype, but for all battles against opponents of one strength that have no such record.
class MatchmakingBandPrototype : public Prototype {
 public:
  Lower<Id<ScriptedBattleRewardsPrototype>> RestorationLootTableSummary;
  Lower<Id<ScriptedBattleRewardsPrototype>> BattleVictoryRewardSummary;
  AtLeast<0, int64_t> CooldownAfterAbandon;  // seconds
  AtLeast<0, int64_t> ShieldCooldownAfterResume;
  AtLeast<0, int64_t> NodeHarvestTime;
  AtLeast<0> BattleCostStamina;
  AtLeast<0> MaxLootTableRolls;

  static void Describe(Type<MatchmakingBandPrototype>& type);
};
