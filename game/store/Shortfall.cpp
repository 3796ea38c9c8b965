#include "game/store/Shortfall.h"

#include "engine/device/Culture.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/HelpersJson.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmRoom.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/store/StoreHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/currency/CurrencyContainerController.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"
#include "json/Text.h"

namespace {

constexpr std::string_view soldByThePiece[] = {Currency::Tachyra, Currency::Stamina, Currency::Energy,
                                               Currency::AscensionPoints, Currency::HeroPoints};

// The button works even if the player cannot pay the price. Then it leads to the store.
void OfferWhatIsMissing(const InLinePurchaseCostData& offer) {
  const Currency price{offer.costType, offer.costAmount};
  const Shortfall missing({offer.currencyRequired, offer.neededAmount}), cost(price);
  const std::string body =
      T("tf_insufficient_energy_prompt_body", {{"0", missing.Amount()},
                                               {"1", missing.Name()},
                                               {"2", missing.Amount() + " " + missing.Name()},
                                               {"3", cost.Amount() + " " + cost.Name()},
                                               {"4", cost.Amount()},
                                               {"5", cost.Name()}});
  const auto buy = [offer, price](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    if (!Shortfall::LeadsToStore(price)) App().GetStoreManagerV2().ProceedInlinePurchase(offer);
  };
  GenericPurchaseController::ShowPopup(
      {.title = missing.Title(),
       .body = body,
       .okButton = T("tf_okay"),
       .onOk = buy,
       .importance = PopupImportance::PurchaseAction,
       .cost = {price},
       .analyticsInfo = "Inline_" + std::to_string(offer.neededAmount) + "_" + offer.gameItemProtoId,
       .amountInHand = offer.costAmount + 1});
}

}  // namespace

// --- texts

Shortfall::Shortfall(const Currency& price) : _price(price) {}

std::string Shortfall::Amount() const {
  return Culture::Format(_price.Value);
}
std::string Shortfall::Name() const {
  return T(NameId() + (_price.Value == 1 ? "_one" : ""));
}
std::string Shortfall::NameId() const {
  return "tf_currency_" + Json::AsciiLower(_price.Type);
}
std::string Shortfall::Title(const char* id) const {
  return T(id, {{"0", T(NameId())}});
}
std::string Shortfall::Body(const char* id, int32_t level) const {
  return T(id, {{"0", Amount()}, {"1", Name()}, {"level", std::to_string(level)}});
}

void Shortfall::Say() const {
  Helpers::QueueBasicPopup(Title(), Body());
}

void Shortfall::Tell(const std::string& title, const std::string& body) const {
  GenericConfirmController::ShowPopup({.title = title,
                                       .body = body,
                                       .okButton = T("tf_continue"),
                                       .hasXButton = false,
                                       .hasCancelButton = false});
}

// --- ways to get what is missing

void Shortfall::LeadThere() const {
  if (_price.Type == Currency::Alliance) return PointToAlliances();
  if (_price.Type == Currency::PvP) return Tell(Title(), Body("tf_insufficient_currency_pvp_body"));
  if (!_price.CanBePurchased(App().GetCharacterAttributeIndex(), App().GetProtoDB()))
    return Tell(Title(), Body());
  StoreManagerV2& store = App().GetStoreManagerV2();
  if (std::ranges::find(soldByThePiece, _price.Type) == std::end(soldByThePiece))
    return store.PromptToGoToCurrencyStore(_price);

  const int64_t amount = _price.Value - App().GetProfile().GetCurrency(_price.Type);
  store.GetInlinePurchaseCost(CostManager::GetCurrencyProtoFromCurrency(_price.Type),
                              InlinePurchaseType::Currency, static_cast<int32_t>(amount), -1,
                              &OfferWhatIsMissing);
}

void Shortfall::PointToAlliances() const {
  const std::string title = Title("tf_insufficient_currency_alliance_title");
  const int32_t level = App().GetAllianceConfigManager().allianceCreationMinimumLevelReq;
  if (App().GetProfile().ProfileData().Level < level)
    return Tell(title, Body("tf_insufficient_currency_alliance_lowlevel_body", level));
  const auto goThere = [](PopupBehaviour& popup) {
    popup.Close();
    SkyholmDoor::Open("alliance");
  };
  GenericConfirmController::ShowPopup({.title = title,
                                       .body = Body("tf_insufficient_currency_alliance_body"),
                                       .okButton = T("tf_insufficient_currency_alliance_button"),
                                       .onOk = goThere,
                                       .onCancel = &PopupManager::ClosePopup});
}

bool Shortfall::LeadsToStore(const Currency& price) {
  if (App().GetProfile().HasEnoughCurrency(price)) return false;
  TrackingManager::Current().InsufficientCurrency({price}, TrackingManager::st1Economy,
                                                  TrackingManager::st2Store);
  App().GetStoreManagerV2().PromptToGoToCurrencyStore(price);
  return true;
}

void StoreManagerV2::PromptToGoToCurrencyStore(const Currency& missing) {
  constexpr std::string_view energies[] = {Currency::Energy, Currency::Stamina, Currency::AutoResolveTicket};
  const bool isEnergy = std::ranges::find(energies, missing.Type) != std::end(energies);
  const auto goThere = [currency = missing.Type, isEnergy](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    isEnergy ? OnGotoEnergyStore(CostManager::GetCurrencyProtoFromCurrency(currency))
             : OnGotoCurrencyStore(currency);
  };
  const Shortfall shortfall(missing);
  GenericConfirmController::ShowPopup({.title = shortfall.Title(),
                                       .body = shortfall.Body(),
                                       .okButton = T(isEnergy ? "tf_store_energy" : "tf_store_currency"),
                                       .onOk = goThere,
                                       .onCancel = &PopupManager::ClosePopup});
}

void StoreManagerV2::OnGotoEnergyStore(const std::string& energyType) {
  StoreHub::Show(Helpers::RewardAsObject(energyType, Reward::RewardCurrency, 0, 1));
}

void StoreManagerV2::OnGotoCurrencyStore(const std::string& currencyType) {
  StoreHub::Show(Helpers::RewardAsObject(currencyType, Reward::RewardCurrency, 0, 1));
}

// --- how prices and counters use it

void CurrencyButton::PromptFor(const Currency& missing) {
  Shortfall(missing).LeadThere();
}

void CurrencyButton::SayWhatIsMissing(const Currency& missing) {
  Shortfall(missing).Say();
}

// Works only in the hub, because it must not lead away from a battle or its results.
void CurrencyContainerController::OnClick() {
  constexpr std::string_view sold[] = {Currency::Tempus,  Currency::HeroPoints, Currency::Energy,
                                       Currency::Stamina, Currency::PvP,        Currency::Alliance,
                                       Currency::Tachyra};
  if (!_currencyProto || std::ranges::find(sold, _currencyProto->TypeName) == std::end(sold) ||
      !SkyholmState::Current())
    return;
  TrackingManager::Current().TrackUINavigationEntered("game", "store");
  StoreHub::Show(Helpers::RewardAsObject(_currencyProto->ProtoID, Reward::RewardCurrency, 0, 1));
}

void SkyholmRoom::SayWhatIsMissing() {
  const std::vector<Currency> cost = CostRequirement().value_or(std::vector<Currency>());
  const std::string price =
      cost.empty() ? "" : Shortfall(cost.front()).Amount() + " " + Shortfall(cost.front()).Name();
  const std::string body = T(
      lockedBodyLocKey,
      {{"name", T(roomLabelLocKey)}, {"level", std::to_string(PlayerLevelRequirement())}, {"price", price}});
  Helpers::QueueBasicPopup(T(lockedTitleLocKey), body, T("tf_okay"));
}
