#pragma once

#include "game/data/records/Prototype.h"

class ScriptedBattleRewardsPrototype;

// What a battle against another player costs, pays and blocks. Times are in seconds.
class PvPBattlePrototype : public Prototype {
 public:
  Lower<Id<ScriptedBattleRewardsPrototype>> BattleVictoryRewardSummary;
  AtLeast<0, int64_t> CooldownAfterAbandon;
  AtLeast<0, int64_t> ShieldCooldownAfterResume;
  AtLeast<0, int64_t> NodeHarvestTime;
  int32_t RelativeMatchmakingBand = 0;
  AtLeast<0> BattleCostStamina;
  AtLeast<0> PvPPoints;

  static void Describe(Type<PvPBattlePrototype>& type);
};
