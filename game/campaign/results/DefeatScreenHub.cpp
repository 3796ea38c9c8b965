#include "game/campaign/results/DefeatScreenHub.h"

#include "engine/toolkit/Label.h"
#include "game/battle/BattleButton.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"

static const Json::Registered<DefeatScreenHub> registered;

void DefeatScreenHub::Describe(Type<DefeatScreenHub>& type) {
  type.Base<RewardsV2UIController>();
  JSON_FIELDS(DefeatScreenHub, reason, aim);
}

void DefeatScreenHub::SetupFromBattle() {
  App().GetFTUEManager().TriggerEvent("XPRewardCollected");
  const auto rules = App().GetProfile().OutpostManager().GetBattleDefenderEffects(Results().ScriptedBattleID);
  if (rules.empty() || !Results().NoBlowHurtsDefenders) return;
  // The automatic mode would lose again, so it is switched off.
  OptionsManager& options = App().GetOptionsManager();
  _data->hasStoppedAuto |= options.GetBool(OptionsManager::AutoPlayKey, false);
  options.SetBool(OptionsManager::AutoPlayKey, false);
  reason->SetText(T(_data->hasStoppedAuto ? "defeat_rule_auto" : "defeat_rule",
                    {{"rule", T(std::string(rules.front().Description))}}));
  FrameworkUIHelpers::SetSprite(aim, "Icon", "target_useless");
  FrameworkUIHelpers::SetText(aim, "Name", T("defeat_aim"));
  FrameworkUIHelpers::SetText(aim, "Text", T("defeat_aim_text"));
}

std::vector<std::string> DefeatScreenHub::Currencies() const {
  return {Currency::Tempus, Results().IsPVP ? Currency::Stamina : Currency::Energy};
}
