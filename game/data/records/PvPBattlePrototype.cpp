#include "game/data/records/PvPBattlePrototype.h"

static const Json::Registered<PvPBattlePrototype> registered;

void PvPBattlePrototype::Describe(Type<PvPBattlePrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(PvPBattlePrototype, BattleVictoryRewardSummary, CooldownAfterAbandon, ShieldCooldownAfterResume,
              NodeHarvestTime, RelativeMatchmakingBand, BattleCostStamina, PvPPoints);
}
