#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattleRewardsPrototype;

// What a battle against another player costs, gives and blocks. Times are in seconds.
class PvPBattlePrototype : public Prototype {
 public:
  Lower<Id<ScriptedBattleRewardsPrototype>> BattleVictoryRewardSummary;
  int64_t CooldownAfterAbandon = 0;
  int64_t ShieldCooldownAfterResume = 0;
  int64_t NodeHarvestTime = 0;
  int32_t RelativeMatchmakingBand = 0;
  int32_t BattleCostStamina = 0;
  int32_t PvPPoints = 0;

  static void Describe(Type<PvPBattlePrototype>& type);
};
