#include "game/arena/PvPMatchManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"

std::vector<Currency> Profile::GetStartBattleCost(bool pvp) const {
  const GlobalConfigManager& config = _services.config;
  const auto tournament = pvp && Helpers::UseNewPvpCost()
                              ? Helpers::GetFirstScriptedBattleProtoFromPvpEventId(
                                    App().GetProfile().PvPMatchManager().CurrentEventId())
                              : nullptr;
  if (tournament) {
    const auto battle = BattleInstance::CreateFakeBattleInstanceForCostInfo(true);
    return Helpers::GetBattleCost(*tournament, battle.get());
  }
  if (pvp) return GetCost(config.pvpMatchFightCost).value_or(std::vector<Currency>());
  const bool isFree = GetCurrency(Currency::Antimatter) < config.freePvELimit;
  return GetCost(isFree ? "pve_start_free_battle" : "pve_start_battle").value_or(std::vector<Currency>());
}
