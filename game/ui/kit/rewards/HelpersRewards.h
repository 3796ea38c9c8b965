#pragma once

#include "game/data/records/Reward.h"

class CampaignMap;
class Grid;
class OstrelApp;

// The rewards that maps promise.
namespace Helpers {

int64_t GetCurrencyRewardFromRewardList(const std::vector<Reward>& rewards, std::string_view currency);
std::vector<Reward> GetPotentialRewardsForCampaignMap(const OstrelApp& app, const CampaignMap* map);
// The same, but as the objects that `create` makes of an id, a type, an amount and a rank.
template <class Create>
auto GetPotentialRewardsForCampaignMap(const OstrelApp& app, const CampaignMap* map, Create create) {
  std::vector<std::invoke_result_t<Create, std::string, std::string, int64_t, int32_t>> elements;
  for (const Reward& reward : GetPotentialRewardsForCampaignMap(app, map)) {
    elements.push_back(create(reward.ID, reward.Type, reward.Amount, reward.Rank));
  }
  return elements;
}
// Fills the grid with the icons of these rewards. Returns their number, including those that cannot be shown.
int32_t CreatePotentialRewardsGridChildrenForCampaignMap(const OstrelApp& app, const CampaignMap* map,
                                                         Grid& grid);

}  // namespace Helpers
