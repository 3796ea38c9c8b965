#include "game/common/RewardsManager.h"

#include "game/cellar/Mathl.h"
#include "game/common/Managed.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattleRewardsPrototype.h"

static const Managed<RewardsManager> managed(
    {.setUp = [](RewardsManager& rewards, OstrelApp& app) { rewards.Setup(app.GetProtoDB()); },
     .tearDown = &RewardsManager::Teardown});

RewardsManager& OstrelApp::GetRewardsManager() const {
  return managed.Of(*this);
}

std::vector<Reward> RewardsManager::GetRewardsFromDamage(const IRewardSource& source, float damagePercent) {
  std::vector<Reward> rewards;
  for (const Reward& whole : source.GetRewardsOnDamage()) {
    const int64_t amount = Mathl::FloorToLong(static_cast<float>(whole.Amount) * damagePercent);
    if (amount >= 1) rewards.push_back({.ID = whole.ID, .Type = whole.Type, .Amount = amount});
  }
  return rewards;
}

std::shared_ptr<const ScriptedBattleRewardsPrototype> RewardsManager::GetRewardSummary(
    std::string_view id) const {
  return _protoDB && !id.empty() ? _protoDB->GetPrototype<ScriptedBattleRewardsPrototype>(id) : nullptr;
}
