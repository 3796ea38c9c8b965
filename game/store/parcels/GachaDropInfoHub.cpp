#include "game/store/parcels/GachaDropInfoHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaPurchaseController.h"
#include "game/store/parcels/PackRewardPopupController.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/rewards/RewardShelf.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<GachaDropInfoHub> registered;

namespace {

void SetLabel(const Ref<Label>& label, const std::string& textId) {
  SetShown(label, !textId.empty());
  if (!textId.empty()) label->SetText(T(textId));
}

}  // namespace

void GachaDropInfoHub::Shelf::Describe(Type<Shelf>& type) {
  JSON_FIELDS(Shelf, root, caption, rewards);
}

void GachaDropInfoHub::Describe(Type<GachaDropInfoHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(GachaDropInfoHub, BundleLabel, DescriptionLabel, TextLabel, SalesTextLabel, TimeLabel, picture,
              buyButton, SoldOutLabel, lookInPanel, shelfGrid, shelves);
  type.Operation("OnPurchaseClicked", &GachaDropInfoHub::OnPurchaseClicked);
  type.Operation("OnLootBoxComplianceClicked", &GachaDropInfoHub::OnLootBoxComplianceClicked);
}

void GachaDropInfoHub::Show(const std::string& productID) {
  Screens::Open(UIKey, UILayerEnums::StorePopupLayer, {{"productID", productID}});
}

// --- opening and closing

void GachaDropInfoHub::OnEnter(int32_t, const std::any& param) {
  const Json::Value* query = Parameter::Read<Json::Value>(param);
  TakeOffer(query ? (*query)["productID"].Text() : "");
  App().GetGachaPurchaseController().waitingOnTransaction = false;
  std::vector<std::string> currencies;
  for (const Currency& price : _offer ? _offer->Price() : std::vector<Currency>())
    currencies.push_back(price.Type);
  _topBar = UITopBarHub::Show(*this, {.name = T("store_look_inside"),
                                      .currencies = currencies,
                                      .onBack = {this, &GachaDropInfoHub::OnBack}});
  lookInPanel->SetActive(false);
  Listen();
  ShowOffer();
  App().GetRuntimeVarsManager().Reload();
}

void GachaDropInfoHub::OnBack() {
  if (!IsEntered() || App().GetUIManager().QueueIsBusy()) return;
  Screens::Leave(UIKey);
}

void GachaDropInfoHub::Listen() {
  EventManager& events = App().GetEventManager();
  // A payment can end before the reply about its rewards. These come later, and this screen does not wait for
  // them.
  const auto onPaymentOver = [this] {
    App().GetGachaPurchaseController().waitingOnTransaction = false;
    UpdateCurrencyButton();
  };
  const auto onOffersRenewed = [this] {
    if (_offer) TakeOffer(_offer->id);
    UpdateCurrencyButton();
  };
  _heard.On(events, StoreManagerV2::PurchaseCompleted, {this, onPaymentOver});
  _heard.On(events, StoreManagerV2::OffersRenewed, {this, onOffersRenewed});
  _heard.OnAny(
      events,
      {Profile::CurrencyChangedEventName.name, Profile::ProfileLoadedEventName.name,
       StoreManagerV2::StorePurchasedSuccessful.name, StoreManagerV2::FailPurchasedRefreshedOfferEvent.name},
      {this, &GachaDropInfoHub::UpdateCurrencyButton});
}

// --- the parcel

// A parcel that is sold each day gets a new end time when the next day begins.
void GachaDropInfoHub::TakeOffer(const std::string& id) {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  _offer = store.ForPlayer(store.GetOffer(id));
  _endTime = _offer ? store.GetSpecialOfferExpireTimestamp(*_offer, _offer->endTime) : 0;
  _shownRemaining = -1;
}

void GachaDropInfoHub::ShowOffer() {
  UpdateCurrencyButton();
  if (!_offer) return SetLabel(BundleLabel, "tf_store_sale_expired");
  SetLabel(BundleLabel, _offer->title);
  SetLabel(DescriptionLabel, _offer->description);
  SetLabel(TextLabel, _offer->lookInDescription);
  SetLabel(SalesTextLabel, _offer->lookInMarketing);
  picture->SetTextureName(_offer->spriteName);
  SetShown(TimeLabel, _endTime > 0);
  FTUEManager& tutorial = App().GetFTUEManager();
  if (!tutorial.TriggerEvent("FirstGachaPurchase")) tutorial.TriggerEvent("FirstGachaPurchaseHome");
  AskWhatIsInside();
}

void GachaDropInfoHub::AskWhatIsInside() {
  App().GetStoreManagerV2().GetPackLookIn(*_offer, {this, &GachaDropInfoHub::populateRewards},
                                          WhenRefused::Say({this, &GachaDropInfoHub::AskWhatIsInside}));
}

// Shelves without possible rewards are hidden.
void GachaDropInfoHub::populateRewards(const Json::Value& lootTables) {
  lookInPanel->SetActive(true);
  std::vector<Reward> all;
  for (size_t i = 0; i < shelves.size(); ++i) {
    std::vector<Reward> rewards;
    const Json::Value loot =
        static_cast<int32_t>(i) < lootTables.Size() ? lootTables[static_cast<int32_t>(i)] : Json::Value();
    for (const Json::Value reward : loot.Elements()) rewards.push_back(Reward::FromJson(reward));
    all.insert(all.end(), rewards.begin(), rewards.end());
    shelves[i].root->SetActive(!rewards.empty());
    if (rewards.empty()) continue;
    SetLabel(shelves[i].caption, _offer->lootTableTexts.at(i));
    shelves[i].rewards->Fill(std::move(rewards), RewardShelf::Icons::ShowAtOnce, true);
    shelves[i].rewards->CountUp(true);
  }
  shelfGrid->Reposition();
  if (_topBar) _topBar->ShowCurrenciesOf(_offer->Price(), all);
}

void GachaDropInfoHub::OnFrame() {
  if (_endTime > 0 && _shownRemaining != 0) ShowTime();
}

void GachaDropInfoHub::ShowTime() {
  const int64_t remaining = std::max(_endTime - ServerTime::Now, int64_t{0});
  if (std::exchange(_shownRemaining, remaining) == remaining) return;
  const std::string time = DurationText(remaining);
  TimeLabel->SetText(remaining > 0 ? T("tf_store_sale_timer", {{"remaining", time}})
                                   : T("tf_store_sale_expired"));
  if (remaining == 0) UpdateCurrencyButton();
}

// --- buying

bool GachaDropInfoHub::IsForSale() const {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  return _offer && !store.isOfferOutOfStock(_offer) && (_endTime <= 0 || ServerTime::Now < _endTime) &&
         !store.IsSpecialOfferAndUnavailable(*_offer);
}

void GachaDropInfoHub::UpdateCurrencyButton() {
  const bool isForSale = IsForSale();
  buyButton->Owner().SetActive(isForSale);
  SetShown(SoldOutLabel, !isForSale);
  if (!isForSale) return;
  const std::string price = App().GetPurchaseManager().PriceOf(*_offer), buy = T("store_buy");
  if (_offer->IsIAP() && price.empty() && !std::exchange(_hasAskedForPrice, true))
    App().GetStoreManagerV2().RequestInAppProductData(false, {this, &GachaDropInfoHub::UpdateCurrencyButton});
  buyButton->UpdateCurrency(_offer->Price(), buy, TrackingManager::st1Economy,
                            _offer->IsIAP() ? _offer->iapPackageId : _offer->id,
                            {.showInvalidClickMessage = false, .currencyPrompt = true});
  if (!price.empty()) buyButton->UpdatePremiumCurrency(price, buy);
  if (App().GetGachaPurchaseController().waitingOnTransaction) buyButton->SetEnableState(false, false);
}

void GachaDropInfoHub::OnPurchaseClicked() {
  if (IsForSale()) App().GetGachaPurchaseController().PurchaseOffer(_offer);
  UpdateCurrencyButton();
}

void GachaDropInfoHub::OnLootBoxComplianceClicked() {
  PackRewardPopupController::ShowPackRewardPopup(
      T("store_pack_reward_title"), T("store_pack_reward_description_1"),
      T("store_pack_reward_description_2_link"), T("store_pack_reward_description_3"),
      App().GetGlobalConfig().lootBoxComplianceURL, &PopupManager::ClosePopup, T("tf_okay"),
      UILayerEnums::ConfirmationLayer, PopupImportance::Normal);
}
