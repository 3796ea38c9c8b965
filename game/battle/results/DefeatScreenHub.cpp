#include "game/battle/results/DefeatScreenHub.h"

#include "game/battle/results/WaysOut.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/data/records/Currency.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<DefeatScreenHub> registered;

void DefeatScreenHub::Describe(Type<DefeatScreenHub>& type) {
  type.Base<RewardsV2UIController>();
}

// later: the tutorial's trigger "XPRewardCollected"
void DefeatScreenHub::SetupFromBattle() {
  SetShown(upgradeButton, WaysOut::AreOpen());
}

std::vector<std::string> DefeatScreenHub::Currencies() const {
  return {Currency::Tempus, Results().IsPVP ? Currency::Stamina : Currency::Energy};
}
