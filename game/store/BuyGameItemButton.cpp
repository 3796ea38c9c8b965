#include "game/store/BuyGameItemButton.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/MaterialPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/store/Shortfall.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<BuyGameItemButton> registered;

namespace {

constexpr std::string_view heard[] = {StoreManagerV2::GotInlinePurchaseCostEvent.name,
                                      StoreManagerV2::ProceedInlinePurchaseSuccessfulEvent.name};

}  // namespace

void BuyGameItemButton::Describe(Type<BuyGameItemButton>& type) {
  type.Base<Component>();
  JSON_FIELDS(BuyGameItemButton, BuyButton, Text, Cost, Icon, BackGround);
  type.Operation("OnBuyClicked", &BuyGameItemButton::OnBuyClicked);
}

void BuyGameItemButton::OnSwitchedOn() {
  if (!OstrelApp::Instance()) return;
  for (const std::string_view event : heard) App().GetEventManager().AddListener(this, event);
}

void BuyGameItemButton::OnSwitchedOff() {
  if (!OstrelApp::Instance()) return;
  for (const std::string_view event : heard) App().GetEventManager().DetachListener(this, event);
}

// Marks the price as handled, so that no second button takes it.
bool BuyGameItemButton::HandleEvent(const IEvent& event) {
  const auto* bought = event.Read(StoreManagerV2::ProceedInlinePurchaseSuccessfulEvent);
  if (bought && bought->type == InlinePurchaseType::Material) SetEnableState(false);
  const InLinePurchaseCostData* cost = event.Read(StoreManagerV2::GotInlinePurchaseCostEvent);
  if (!cost || cost->gameItemProtoId.empty() || cost->costType.empty() ||
      cost->type != InlinePurchaseType::Material)
    return false;
  _gameItemCost = *cost;
  UpdateButton();
  return true;
}

void BuyGameItemButton::UpdateButton() {
  Text->SetText(T("tf_insufficient_gear_material_prompt_button",
                  {{"0", Culture::Format(_gameItemCost->neededAmount)}}));
  Cost->SetText(Culture::Format(_gameItemCost->costAmount));
  const auto currency = CurrencyPrototype::GetCurrency(App().GetCharacterAttributeIndex(), App().GetProtoDB(),
                                                       _gameItemCost->costType);
  Icon->SetSpriteName(currency ? std::string(currency->SpriteName) : "");
}

void BuyGameItemButton::SetEnableState(bool state) {
  Icon->SetDesaturated(!state);
  BackGround->SetDesaturated(!state);
  BuyButton->isClickEnabled = state;
}

void BuyGameItemButton::OnBuyClicked() {
  if (!_gameItemCost) return;
  const Currency price{_gameItemCost->costType, _gameItemCost->costAmount};
  if (Shortfall::LeadsToStore(price)) return;
  const auto buy = [purchase = *_gameItemCost](PopupBehaviour& popup) {
    App().GetStoreManagerV2().ProceedInlinePurchase(purchase);
    PopupManager::ClosePopup(popup);
  };
  const auto item = App().GetProtoDB().GetPrototype<MaterialPrototype>(_gameItemCost->gameItemProtoId);
  const std::string count = T("tf_count", {{"count", Culture::Format(_gameItemCost->neededAmount)}});
  GenericPurchaseController::ShowPopup(
      {.title = T("store_confirmation_title", {{"name", item ? count + " " + T(item->Name) : count}}),
       .body = T("store_confirmation_desc", {{"about", item ? T(item->Description) : ""}}),
       .onOk = buy,
       .cost = {price}});
}
