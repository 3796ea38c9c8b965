#include "game/ui/kit/rewards/HelpersRewards.h"

#include "engine/toolkit/Grid.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/HelpersJson.h"
#include "game/common/OstrelApp.h"
#include "game/common/RewardsManager.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/ScriptedBattleRewardsPrototype.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

// All rewards that have a type, even an unknown one.
std::vector<Reward> RewardsNamedBy(const OstrelApp& app, const CampaignMap& map) {
  std::vector<Reward> rewards;
  const auto summary = app.GetRewardsManager().GetRewardSummary(map.ScriptedBattleRewardsID);
  for (size_t i = 0; summary && i < summary->RewardTypes.size(); ++i) {
    if (summary->RewardTypes[i].empty()) continue;
    rewards.push_back(Helpers::RewardAsObject(summary->RewardIDs[i], summary->RewardTypes[i],
                                              summary->RewardAmounts[i], 0));
  }
  return rewards;
}

}  // namespace

int64_t Helpers::GetCurrencyRewardFromRewardList(const std::vector<Reward>& rewards,
                                                 std::string_view currency) {
  int64_t sum = 0;
  for (const Reward& reward : rewards) {
    if (reward.Type == Reward::RewardCurrency && reward.ID == currency) sum += reward.Amount;
  }
  return sum;
}

std::vector<Reward> Helpers::GetPotentialRewardsForCampaignMap(const OstrelApp& app, const CampaignMap* map) {
  if (!map) return {};
  std::vector<Reward> rewards = RewardsNamedBy(app, *map);
  std::erase_if(rewards, [](const Reward& reward) { return !Reward::IsValidRewardType(reward.Type); });
  return rewards;
}

int32_t Helpers::CreatePotentialRewardsGridChildrenForCampaignMap(const OstrelApp& app,
                                                                  const CampaignMap* map, Grid& grid) {
  if (!map) return 0;
  FrameworkHelpers::ClearChildrenUnderRootObject(grid.Owner());
  const std::vector<Reward> rewards = RewardsNamedBy(app, *map);
  for (const Reward& reward : rewards) {
    if (Reward::IsValidRewardType(reward.Type)) {
      CreateItemUIElementForReward(app, reward, &grid, &grid, ElementFragmentSize::_95, false, true,
                                   DecoratorMask::AFFINITY);
    } else {
      LoggingManager::LogError("Data Problem: Invalid reward type " + reward.Type);
    }
  }
  return static_cast<int32_t>(rewards.size());
}
