#include "game/store/SpecialOfferUIController.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/StoreTabHub.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<SpecialOfferUIController> registered;

static const SkyholmReturnPopup onReturn(SkyholmReturnPopup::SpecialOffers, [] {
  StoreManagerV2& store = App().GetStoreManagerV2();
  if (!store.ShouldSeeAnySpecialOffer(true)) return false;
  store.MarkSpecialOffersAsViewed();
  SpecialOfferUIController::Show(PopupImportance::Normal, SkyholmState::PopupSequence);
  return true;
});

void SpecialOfferUIController::Describe(Type<SpecialOfferUIController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(SpecialOfferUIController, tab, timerLabel);
  type.Operation("OnBackClicked", &SpecialOfferUIController::OnBackClicked);
}

void SpecialOfferUIController::Show(PopupImportance importance, const std::string& uiGroupIdentifier) {
  App().GetPopupManager().QueuePopup(UIKey, nullptr, UILayerEnums::DefaultPopoverLayer, importance, {}, false,
                                     uiGroupIdentifier);
}

void SpecialOfferUIController::Setup(const PopupData& data, bool permanent) {
  PopupBehaviour::Setup(data, permanent);
  tab->Show("", nullptr);
  _updateTask = App().AddTask({this, &SpecialOfferUIController::UpdateTimer}, 1, true);
  UpdateTimer();
}

void SpecialOfferUIController::Teardown() {
  tab->Hide();
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->CancelTask(std::exchange(_updateTask, -1));
}

void SpecialOfferUIController::OnBackClicked() {
  Close();
}

// Removes offers that have been bought, and shows the time left for the first one.
void SpecialOfferUIController::UpdateTimer() {
  const std::vector<SpecialOffer> active = App().GetStoreManagerV2().GetActiveSpecialOffers();
  if (active.empty()) return OnBackClicked();
  size_t purchases = 0;
  for (const SpecialOffer& special : active) purchases += special.Purchases.size();
  if (std::exchange(_shownPurchases, purchases) != purchases) tab->ForceRebuild();
  const int64_t remaining = std::max(active.front().expireTimestamp - ServerTime::Now, int64_t{0});
  timerLabel->SetText(DurationText(remaining));
}
