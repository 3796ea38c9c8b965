#include "game/battle/CombatSummaryState.h"

#include "game/analytics/TrackingManager.h"
#include "game/battle/BattleKind.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"

namespace {

const Json::Registered<CombatSummaryState> registered;

// Tracks nothing if the battle belongs to no campaign.
void TrackOutcome(const BattleResultData& results, const ScriptedBattlePrototype& design) {
  TrackingManager& tracking = TrackingManager::Current();
  const std::string source = tracking.GetCampaignKind(results.ScriptedBattleID);
  if (source.empty()) return;
  tracking.TrackCombatRating(source, results.CombatRating(), design.ReplacementBattleId);
  const auto trackPoints = [&](const std::string& player, int32_t gain) {
    if (results.IsPVP && gain != 0) tracking.AddCurrency(Currency::VictoryPoints, source, player, {}, gain);
  };
  trackPoints(results.AttackerName, results.AttackerVictoryPointGain);
  trackPoints(results.DefenderName, results.DefenderVictoryPointGain);
  tracking.AddRewards(results.Rewards, source, design.ReplacementBattleId);
}

}  // namespace

void CombatSummaryState::OnStateEntered(const std::any&) {
  App().SetDeviceCanSleep(true);
  const std::shared_ptr<BattleResultData> results = App().GetBattleManager().BattleModel()->BattleResults();
  if (!results || results->ScriptedBattleID.empty()) return;
  if (const auto design = App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(results->ScriptedBattleID))
    TrackOutcome(*results, *design);
  BattleKind::Of(*results).OnSummary(*results);
  RewardsV2UIController::ShowFromBattleResults(results);
}
