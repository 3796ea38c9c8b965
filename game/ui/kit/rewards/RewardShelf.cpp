#include "game/ui/kit/rewards/RewardShelf.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/currency/CurrencyAnimationController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

const Json::Registered<RewardShelf> registered;

bool IsStrangersShard(const Reward& reward) {
  if (reward.Type != Reward::RewardShard) return false;
  const std::string hero = App().GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(reward.ID);
  return !App().GetProfile().CharacterManager().OwnsCharacter(hero);
}

}  // namespace

void RewardShelf::Describe(Type<RewardShelf>& type) {
  type.Base<Component>();
  JSON_FIELDS(RewardShelf, currencyGrid, CardPositionGrid, RewardScrollList, SearchingForGob, namesStrangers);
}

void RewardShelf::Fill(std::vector<Reward> rewards, Icons icons, bool showShardCount) {
  const ProtoDBManager& protoDB = App().GetProtoDB();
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
  if (namesStrangers && IsStrangersShard(reward)) icon->SetItemName(icon->ItemName);

  auto& counter = icon->Owner().Add<CurrencyAnimationController>();
  counter.Text = icon->ItemCount;
  counter.NoVisibleAnimation = false;
  counter.LabelFade = icons == Icons::WaitForTheirTurn;
  if (icons == Icons::WaitForTheirTurn) counter.Icon = icon->Owner().GetInTree<Widget>();

  MarkIfSought(icon->Owner().GetInTree<Widget>()->Owner(), reward);
}

void RewardShelf::Arrange() {
  CardPositionGrid->Reposition();
  currencyGrid->Reposition();
  Area::UpdateAnchorsBelow(Owner());
  if (RewardScrollList->ShouldMoveHorizontally()) RewardScrollList->contentPivot = PivotPoint::Left;
  RewardScrollList->ShowStart();
}

void RewardShelf::CountUp(bool immediate) {
  for (const auto& counter : Owner().GetAllInTree<CurrencyAnimationController>())
    counter->SetVisible(true, {}, immediate);
}
