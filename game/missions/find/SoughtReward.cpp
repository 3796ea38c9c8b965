#include "engine/toolkit/Label.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/missions/FindDataManager.h"
#include "game/profile/HeroShards.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/rewards/RewardShelf.h"

namespace {

// Empty for other rewards than shards and materials, because players cannot search for those.
std::optional<int32_t> CountOwned(OstrelApp& app, const Reward& reward) {
  if (reward.Type == Reward::RewardMaterial)
    return app.GetProfile().InventoryManager().GearMaterials.GetItemCountForRank(reward.ID, reward.Rank);
  if (reward.Type != Reward::RewardShard) return std::nullopt;
  const std::string hero = app.GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(reward.ID);
  return HeroShards::Of(hero, app.GetProfile(), app.GetProfile()).held;
}

}  // namespace

void RewardShelf::MarkIfSought(Object& icon, const Reward& reward) const {
  const std::optional<SearchingForData>& sought = App().GetFindDataManager().CurrentProtoIdSearchingFor;
  const int32_t rank = std::max(reward.Rank, FindDataManager::ShardRank);
  if (!sought || sought->ProtoId != reward.ID || sought->Rank != rank) return;
  const std::optional<int32_t> owned = CountOwned(App(), reward);
  if (!owned)
    return LoggingManager::LogError("RewardShelf: The reward type " + reward.Type + " is not handled");
  const Ref<Object> banner = Object::Copy(*SearchingForGob, &icon);
  banner->SetLocalPosition({0, 50, 0});
  banner->SetActive(true);
  banner->GetInTree<Label>()->SetText(
      T("tf_found", {{"num", std::to_string(*owned)}, {"de", std::to_string(sought->Amount)}}));
}
