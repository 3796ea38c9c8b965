#include "game/data/records/MatchmakingBandPrototype.h"

static const Json::Registered<MatchmakingBandPrototype> registered;

void MatchmakingBandPrototype::Describe(Type<MatchmakingBandPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(MatchmakingBandPrototype, RestorationLootTableSummary, BattleVictoryRewardSummary,
              CooldownAfterAbandon, ShieldCooldownAfterResume, NodeHarvestTime, BattleCostStamina,
              MaxLootTableRolls);
}
