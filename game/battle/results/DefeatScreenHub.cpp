#include "game/battle/results/DefeatScreenHub.h"

#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/tutorial/FTUEManager.h"

static const Json::Registered<DefeatScreenHub> registered;

void DefeatScreenHub::Describe(Type<DefeatScreenHub>& type) {
  type.Base<RewardsV2UIController>();
}

void DefeatScreenHub::SetupFromBattle() {
  App().GetFTUEManager().TriggerEvent("XPRewardCollected");
}

std::vector<std::string> DefeatScreenHub::Currencies() const {
  return {Currency::Tempus, Results().IsPVP ? Currency::Stamina : Currency::Energy};
}
