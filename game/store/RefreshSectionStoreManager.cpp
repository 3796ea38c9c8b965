#include "game/store/RefreshSectionStoreManager.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/store/StoreCardHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericPurchaseController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<RefreshSectionStoreManager> registered;

void RefreshSectionStoreManager::Describe(Type<RefreshSectionStoreManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(RefreshSectionStoreManager, Cards, CoolDownTimer);
  type.Operation("OnRefreshClicked", &RefreshSectionStoreManager::OnRefreshClicked);
}

// The store has just asked for its offers, so they are those of this period.
void RefreshSectionStoreManager::Setup(StoreProductType storeProductType) {
  constexpr int64_t secondsPerHour = 3600;
  _storeProductType = storeProductType;
  _lengthOfRollOver = std::max(App().GetGlobalConfig().StoreSocialTabRollOver, 1) * secondsPerHour;
  if (!std::exchange(_isSetUp, true)) _currentRollOver = ServerTime::Now / _lengthOfRollOver;
  Owner().SetActive(true);
}

void RefreshSectionStoreManager::AddCard(const Offer& offer) {
  const auto free =
      std::ranges::find_if(Cards, [](const Ref<StoreCardHub>& card) { return !card->Owner().ActiveSelf(); });
  if (free == Cards.end()) return;
  (*free)->Owner().SetName(offer->id);
  (*free)->Owner().SetActive(true);
  (*free)->SetupCard(offer);
}

void RefreshSectionStoreManager::Clear() {
  for (const Ref<StoreCardHub>& card : Cards) {
    card->Teardown();
    card->Owner().SetActive(false);
  }
}

void RefreshSectionStoreManager::Teardown() {
  _isSetUp = false;
  Clear();
}

void RefreshSectionStoreManager::OnFrame() {
  if (!_isSetUp) return;
  const int64_t rollOver = ServerTime::Now / _lengthOfRollOver;
  if (std::exchange(_currentRollOver, rollOver) != rollOver) RollOverHappened();
  const int64_t remaining = _lengthOfRollOver * (rollOver + 1) - ServerTime::Now;
  const std::string time = DurationText(remaining);
  CoolDownTimer->SetText(T("tf_refresh_randomized_time_left_pattern", {{"time", time}}));
}

void RefreshSectionStoreManager::RollOverHappened() {
  const auto rebuild = [this] {
    if (_isSetUp)
      App().GetEventManager().TriggerEvent(
          ObjectEvent(std::string(StoreManagerV2::StorePurchasedSuccessful.name)));
  };
  App().GetStoreManagerV2().RefreshOffers({this, rebuild});
}

void RefreshSectionStoreManager::OnRefreshClicked() {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  if (!_isSetUp || !store.canRefresh()) return;
  const std::string tab(Json::NameOf(_storeProductType));
  const Currency price = store.GetRefreshRandomizedCost(tab);
  if (price.Value == 0)
    return LoggingManager::LogError("RefreshSectionStoreManager: No cost for the refresh");
  const auto refresh = [tab](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    App().GetStoreManagerV2().RefreshRandomizedOffers(tab);
  };
  GenericPurchaseController::ShowPopup(T("tf_refresh_randomized_offer_title"),
                                       T("tf_refresh_randomized_offer_desk"), "refresh_offers", {price},
                                       refresh, T("tf_refresh"), &PopupManager::ClosePopup, T("tf_cancel"),
                                       "", -1, {}, PopupImportance::PurchaseAction);
}
