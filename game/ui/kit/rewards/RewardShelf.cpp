#include "game/ui/kit/rewards/RewardShelf.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/app/OstrelApp.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Helpers.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/missions/FindDataManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/currency/CurrencyAnimationController.h"

namespace {

const Json::Registered<RewardShelf> registered;

// Only shards and materials can be looked for.
std::optional<int32_t> CountOwned(OstrelApp& app, const Reward& reward) {
  if (reward.Type == Reward::RewardMaterial)
    return app.GetProfile().InventoryManager().GearMaterials.GetItemCountForRank(reward.ID, reward.Rank);
  if (reward.Type != Reward::RewardShard) return std::nullopt;
  const std::string hero = app.GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(reward.ID);
  return app.GetHeroRankUpController().GetCurrentShards(hero, app.GetProfile());
}

}  // namespace

void RewardShelf::Describe(Type<RewardShelf>& type) {
  type.Base<Component>();
  JSON_FIELDS(RewardShelf, currencyGrid, CardPositionGrid, RewardScrollList, SearchingForGob);
}

void RewardShelf::Fill(std::vector<Reward> rewards, Icons icons, bool showShardCount) {
  const ProtoDBManager& protoDB = OstrelApp::Instance()->GetProtoDB();
  std::ranges::stable_sort(
      rewards, [&](const Reward& a, const Reward& b) { return Reward::ComesBefore(a, b, protoDB); });
  for (const Reward& reward : rewards) AddIcon(reward, icons, showShardCount);
  Arrange();
}

void RewardShelf::AddIcon(const Reward& reward, Icons icons, bool showShardCount) {
  const OstrelApp& app = *OstrelApp::Instance();
  const Ref<ItemRewardIconHub> icon = Helpers::CreateItemUIElementForReward(
      app, reward, currencyGrid, CardPositionGrid, Helpers::ElementFragmentSize::_95, false, true,
      Helpers::DecoratorMask::ALL, showShardCount);
  if (!icon) return;

  auto& counter = icon->Owner().Add<CurrencyAnimationController>();
  counter.Text = icon->ItemCount;
  counter.NoVisibleAnimation = false;
  counter.LabelFade = icons == Icons::WaitForTheirTurn;
  if (icons == Icons::WaitForTheirTurn) counter.Icon = icon->Owner().GetInTree<Widget>();

  const std::optional<SearchingForData>& sought = app.GetFindDataManager().CurrentProtoIdSearchingFor;
  const int32_t rank = std::max(reward.Rank, FindDataManager::ShardRank);
  if (sought && sought->ProtoId == reward.ID && sought->Rank == rank)
    AddSearchingForBanner(icon->Owner().GetInTree<Widget>()->Owner(), reward, sought->Amount);
}

void RewardShelf::AddSearchingForBanner(Object& icon, const Reward& reward, int32_t wanted) const {
  OstrelApp& app = *OstrelApp::Instance();
  const std::optional<int32_t> owned = CountOwned(app, reward);
  if (!owned)
    return LoggingManager::LogError("RewardShelf: The reward type " + reward.Type + " is not handled");
  const Ref<Object> banner = Object::Copy(*SearchingForGob, &icon);
  banner->SetLocalPosition({0, 50, 0});
  banner->SetActive(true);
  banner->GetInTree<Label>()->SetText(app.GetLocalizationManager().T(
      "tf_found", {{"num", std::to_string(*owned)}, {"de", std::to_string(wanted)}}));
}

void RewardShelf::Arrange() {
  CardPositionGrid->Reposition();
  currencyGrid->Reposition();
  Area::UpdateAnchorsBelow(Owner());
  if (RewardScrollList->ShouldMoveHorizontally()) RewardScrollList->contentPivot = PivotPoint::Left;
  RewardScrollList->ResetPosition();
}

void RewardShelf::CountUp(bool immediate) {
  for (const auto& counter : Owner().GetAllInTree<CurrencyAnimationController>())
    counter->SetVisible(true, {}, immediate);
}
