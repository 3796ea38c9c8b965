#include "game/store/StoreCardHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/store/Shortfall.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaDropInfoHub.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"

static const Json::Registered<StoreCardHub> registered;

namespace {

void SetText(const Ref<Label>& label, const std::string& text) {
  if (label) label->SetText(text);
}

std::string TextOf(const std::string& id) {
  return id.empty() ? "" : T(id);
}

}  // namespace

void StoreCardHub::Describe(Type<StoreCardHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(StoreCardHub, title, description, marketingLabel, countLabel, purchaseLimitLabel,
              expirationTimerLabel, productImageFore, productImageGlow, productImageBack, itemContainer,
              payButton, soldLabel, marketingRoot, expirationTimerRoot, desaturationTargets);
  type.Operation("OnClick", &StoreCardHub::OnClick);
  type.Operation("OnPurchaseClicked", &StoreCardHub::OnPurchaseClicked);
}

void StoreCardHub::SetupCard(const Offer& offer) {
  Teardown();
  const StoreManagerV2& store = App().GetStoreManagerV2();
  _offer = store.ForPlayer(offer);
  _endTime = store.GetSpecialOfferExpireTimestamp(*offer, offer->endTime);
  _shownRemaining = -1;
  const auto showWhetherToBuy = [this] {
    UpdateCurrencyButton();
    SetupPurchaseLimited();
  };
  _heard.OnAny(App().GetEventManager(),
               {Profile::CurrencyChangedEventName.name, Profile::ProfileLoadedEventName.name},
               {this, showWhetherToBuy});
  ShowTexts();
  ShowContent();
  SetupPurchaseLimited();
  UpdateCurrencyButton();
  ShowCountdown();
}

void StoreCardHub::Teardown() {
  _offer = nullptr;
  _heard.End();
}

// --- what it shows

void StoreCardHub::ShowTexts() {
  const auto& reward = _offer->Reward;
  SetText(title, Name());
  SetText(description, TextOf(_offer->description));
  SetText(marketingLabel, TextOf(_offer->marketing));
  SetShown(marketingRoot, !_offer->marketing.empty());
  SetText(countLabel, reward ? T("tf_count", {{"count", std::to_string(reward->amount)}}) : "");
}

std::string StoreCardHub::Name() const {
  const auto& reward = _offer->Reward;
  return _offer->randomized && reward ? T(Helpers::GetRewardName(App(), reward->type, reward->name))
                                      : TextOf(_offer->title);
}

std::string StoreCardHub::About() const {
  const auto icon = itemContainer ? itemContainer->Owner().GetInTree<ItemRewardIconHub>() : nullptr;
  if (icon) return icon->ItemDescription;
  std::string about = TextOf(_offer->description);
  // Players who buy a parcel right here have not seen the list of its contents.
  for (const std::string& inside : _offer->lootTableTexts) {
    if (!inside.empty()) about += "\n" + T(inside);
  }
  return about;
}

std::string StoreCardHub::NameWithCount() const {
  const auto& drawn = _offer->Reward;
  if (!_offer->randomized || !drawn || drawn->amount <= 1) return Name();
  const std::string count = Culture::Format(drawn->amount);
  if (drawn->type == Reward::RewardShard) return T("store_shards", {{"count", count}, {"name", Name()}});
  return T("tf_count", {{"count", count}}) + " " + Name();
}

// A reward that the server has drawn is shown as an item. Other offers have pictures.
void StoreCardHub::ShowContent() {
  const bool isDrawn = _offer->randomized && _offer->Reward;
  const std::pair<Ref<SmartUITexture>, std::string> pictures[] = {
      {productImageFore, _offer->spriteName},
      {productImageGlow, _offer->spriteGlow},
      {productImageBack, _offer->spriteBackground}};
  for (const auto& [picture, name] : pictures) {
    SetShown(picture, !isDrawn && !name.empty());
    if (picture) picture->SetTextureName(isDrawn ? "" : name);
  }
  if (!itemContainer) return;
  FrameworkHelpers::ClearChildrenUnderRootObject(itemContainer->Owner());
  if (isDrawn) {
    Helpers::CreateItemUIElementForReward(App(), _offer->Reward->AsReward(), itemContainer, itemContainer,
                                          Helpers::ElementFragmentSize::_95, false, true,
                                          Helpers::DecoratorMask::ALL, true);
  }
}

void StoreCardHub::SetupPurchaseLimited() {
  const int32_t bought = App().GetProfile().ProfileData().NumOffersPurchased(_offer->id);
  const int32_t limit = _offer->purchaseLimit;
  SetText(purchaseLimitLabel, !_offer->isPurchaseLimited() ? ""
                              : bought >= limit
                                  ? T("tf_store_out_of_stock")
                                  : T("tf_store_limited", {{"remaining", std::to_string(limit - bought)},
                                                           {"purchased", std::to_string(bought)},
                                                           {"total", std::to_string(limit)}}));
  SetCardActivationState();
}

// If the price is unknown, this asks the device's store for it once more.
void StoreCardHub::UpdateCurrencyButton() {
  if (ShowPrice() || !IsOfferActive()) return;
  const auto lookAgain = [this] {
    if (_offer) ShowPrice();
  };
  App().GetStoreManagerV2().RequestInAppProductData(false, {this, lookAgain});
}

bool StoreCardHub::ShowPrice() {
  const std::string price = App().GetPurchaseManager().PriceOf(*_offer), buy = T("store_buy");
  const bool isKnown = !_offer->IsIAP() || _offer->cost || !price.empty();
  payButton->Owner().SetActive(isKnown && IsOfferActive());
  if (!isKnown) return false;
  const std::string& tracked = _offer->IsIAP() ? _offer->iapPackageId : _offer->id;
  payButton->UpdateCurrency(_offer->Price(), buy, TrackingManager::st1Economy, tracked,
                            {.showInvalidClickMessage = _offer->IsIAP(), .currencyPrompt = !_offer->IsIAP()});
  if (!price.empty()) payButton->UpdatePremiumCurrency(price, buy);
  return true;
}

void StoreCardHub::OnFrame() {
  if (_offer && _endTime > 0 && _shownRemaining != 0) ShowCountdown();
}

void StoreCardHub::ShowCountdown() {
  SetShown(expirationTimerRoot, _endTime > 0);
  if (_endTime <= 0) return;
  const int64_t remaining = std::max(_endTime - ServerTime::Now, int64_t{0});
  if (std::exchange(_shownRemaining, remaining) == remaining) return;
  const std::string time = DurationText(remaining);
  SetText(expirationTimerLabel,
          remaining > 0 ? T("tf_store_sale_timer", {{"remaining", time}}) : T("tf_store_sale_expired"));
  if (remaining == 0) SetCardActivationState();
}

bool StoreCardHub::IsOfferActive() const {
  return !StoreManagerV2::IsOfferExpired(*_offer) && !App().GetStoreManagerV2().isOfferOutOfStock(_offer);
}

void StoreCardHub::SetCardActivationState() {
  const bool isActive = IsOfferActive();
  if (!isActive) payButton->Owner().SetActive(false);
  SetShown(soldLabel, !isActive);
  for (const Ref<Picture>& picture : desaturationTargets) picture->SetDesaturated(!isActive);
  if (!itemContainer) return;
  if (const auto icon = itemContainer->Owner().GetInTree<ItemRewardIconHub>()) icon->SetEnableState(isActive);
}

// --- taps

void StoreCardHub::OnClick() {
  if (!_offer || StoreManagerV2::IsOfferExpired(*_offer)) return;
  if (_offer->clickAction == StoreOffer::ClickAction::GachaInfo && SkyholmState::Current())
    return GachaDropInfoHub::Show(_offer->id);
  if (payButton->Owner().ActiveSelf()) payButton->ClickHandler();
}

bool StoreCardHub::SayWhatIsMissing() const {
  const std::vector<Currency> costs = _offer->Price();
  const auto missing = std::ranges::find_if(
      costs, [](const Currency& cost) { return !App().GetProfile().HasEnoughCurrency(cost); });
  if (missing == costs.end()) return false;
  TrackingManager::Current().InsufficientCurrency(costs, TrackingManager::st1Economy,
                                                  TrackingManager::st2Store);
  Shortfall(*missing).Say();
  return true;
}

void StoreCardHub::OnPurchaseClicked() {
  if (!_offer || !IsOfferActive() || SayWhatIsMissing()) return;
  const auto buy = [offer = _offer](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    App().GetStoreManagerV2().PurchaseOffer(offer, true);
  };
  GenericPurchaseController::ShowPopup({.title = T("store_confirmation_title", {{"name", NameWithCount()}}),
                                        .body = T("store_confirmation_desc", {{"about", About()}}),
                                        .okButton = T("store_buy"),
                                        .onOk = buy,
                                        .importance = PopupImportance::PurchaseAction,
                                        .cost = _offer->Price(),
                                        .analyticsInfo = _offer->id,
                                        .iapPrice = App().GetPurchaseManager().PriceOf(*_offer)});
}
