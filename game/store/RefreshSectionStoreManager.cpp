#include "game/store/RefreshSectionStoreManager.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/store/StoreCardHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"

static const Json::Registered<RefreshSectionStoreManager> registered;

void RefreshSectionStoreManager::Describe(Type<RefreshSectionStoreManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(RefreshSectionStoreManager, Cards, CoolDownTimer);
  type.Operation("OnRefreshClicked", &RefreshSectionStoreManager::OnRefreshClicked);
}

void RefreshSectionStoreManager::Setup(StoreProductType storeProductType) {
  _storeProductType = storeProductType;
  _isSetUp = true;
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
  const std::string time = DurationText(App().GetStoreManagerV2().NextDraw() - ServerTime::Now);
  CoolDownTimer->SetText(T("tf_refresh_randomized_time_left_pattern", {{"time", time}}));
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
  GenericPurchaseController::ShowPopup({.title = T("tf_refresh_randomized_offer_title"),
                                        .body = T("tf_refresh_randomized_offer_desk"),
                                        .okButton = T("tf_refresh"),
                                        .onOk = refresh,
                                        .importance = PopupImportance::PurchaseAction,
                                        .cost = {price},
                                        .analyticsInfo = "refresh_offers",
                                        .until = [] { return App().GetStoreManagerV2().NextDraw(); }});
}
