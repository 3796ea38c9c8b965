#include "game/campaign/MapPanelLootTableUIController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/BattlePreviewInstance.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"

namespace {

const Json::Registered<MapPanelLootTableRowController> registeredRow;
const Json::Registered<MapPanelLootTableUIController> registered;

const Vec3 hidden(500, 0, 0);
constexpr float showSeconds = 0.4f, hideSeconds = 0.3f;

// Adds up the rewards for each victory and those for the first one.
int64_t Paid(const BattlePreviewInstance& preview, std::string_view currency) {
  int64_t sum = 0;
  for (const auto* rewards : {&preview.BattleRewards, &preview.FirstTimeRewards}) {
    for (const Reward& reward : *rewards) {
      if (reward.Type == Reward::RewardCurrency && reward.ID == currency) sum += reward.Amount;
    }
  }
  return sum;
}

}  // namespace

void MapPanelLootTableRowController::Describe(Type<MapPanelLootTableRowController>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapPanelLootTableRowController, bossIconContainer, bossName, dropChanceBackground);
}

void MapPanelLootTableRowController::AddCard(const std::shared_ptr<CharacterInstance>& boss,
                                             const Ref<Component>& container) {
  Helpers::AddCharacterUItoComponent({boss}, container, boss->ProtoID(), boss->Rank(), boss->PrestigeCount(),
                                     false);
}

void MapPanelLootTableRowController::Setup(int32_t index, const std::shared_ptr<CharacterInstance>& boss) {
  dropChanceBackground->SetEnabled(index % 2 == 1);
  bossName->SetText(T(boss->GetPrototype()->name));
  AddCard(boss, bossIconContainer);
}

void MapPanelLootTableUIController::Describe(Type<MapPanelLootTableUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapPanelLootTableUIController, rowTemplate, lootTableGrid, lootTableScrollView, coinLabel,
              essenceLabel, pvpLable, essenceSprite, pvpSprite);
  type.Operation("OnCloseClicked", &MapPanelLootTableUIController::OnCloseClicked);
}

Ref<MapPanelLootTableUIController> MapPanelLootTableUIController::Show(
    Widget& parent, const BattlePreviewInstance& battlePreview) {
  const Ref<Object> made = App().GetUIManager().InstantiateUIElement(UIKey, &parent.Owner());
  const Ref<MapPanelLootTableUIController> drawer = made->Get<MapPanelLootTableUIController>();
  drawer->Setup(battlePreview);
  Widget::AddDepth(*made, -3);  // it comes out from behind the panel
  made->SetLocalPosition(hidden);
  TweenPosition::Begin(*made, showSeconds, Vec3(0)).method = TweenMethod::QuadOut;
  return drawer;
}

void MapPanelLootTableUIController::Hide(bool force) {
  if (force) return Object::Destroy(&Owner());
  TweenPosition& slide = TweenPosition::Begin(Owner(), hideSeconds, hidden);
  slide.method = TweenMethod::QuadIn;
  slide.onFinished.Set({this, [this] { Hide(true); }});
}

void MapPanelLootTableUIController::OnCloseClicked() {
  App().GetEventManager().TriggerEvent(MapPanelLootTableCloseEventName, false);
}

void MapPanelLootTableUIController::Setup(const BattlePreviewInstance& battlePreview) {
  SetupLootTableGrid(battlePreview);
  SetupCashRewards(battlePreview);
}

void MapPanelLootTableUIController::SetupLootTableGrid(const BattlePreviewInstance& battlePreview) {
  FrameworkHelpers::ClearChildrenUnderRootObject(lootTableGrid->Owner());
  int32_t index = 0;
  for (const std::shared_ptr<CharacterInstance>& boss : battlePreview.GetWaveBosses()) {
    const Ref<Object> row = Object::Copy(*rowTemplate, &lootTableGrid->Owner());
    row->SetActive(true);
    row->Get<MapPanelLootTableRowController>()->Setup(index++, boss);
  }
  lootTableGrid->Reposition();
  lootTableScrollView->ShowStart();
}

void MapPanelLootTableUIController::SetupCashRewards(const BattlePreviewInstance& battlePreview) {
  const int64_t tokens = Paid(battlePreview, Currency::PvPProto);
  coinLabel->SetText(Culture::Format(Paid(battlePreview, Currency::TempusProto)));
  essenceLabel->SetText(Culture::Format(Paid(battlePreview, Currency::HeroPointsProto)));
  pvpLable->SetText(Culture::Format(tokens));
  SetShown(pvpSprite, tokens > 0);
  SetShown(pvpLable, tokens > 0);
  SetShown(essenceSprite, tokens == 0);
  SetShown(essenceLabel, tokens == 0);
}
