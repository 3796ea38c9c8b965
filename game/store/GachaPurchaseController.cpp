#include "game/store/GachaPurchaseController.h"

#include "game/common/Managed.h"
#include "game/store/GachaMomentUIHub.h"
#include "game/store/StoreManagerV2.h"

static const Managed<GachaPurchaseController> managed({.madeAnew = true,
                                                       .setUp = &GachaPurchaseController::Setup,
                                                       .tearDown = &GachaPurchaseController::Teardown});

GachaPurchaseController& OstrelApp::GetGachaPurchaseController() const {
  return managed.Of(*this);
}

void GachaPurchaseController::Setup(OstrelApp& app) {
  _app = &app;
  app.GetEventManager().AddListener(this, StoreManagerV2::StorePurchasedSuccessful.name);
  app.GetEventManager().AddListener(this, StoreManagerV2::FailPurchasedRefreshedOfferEvent.name);
}

void GachaPurchaseController::Teardown() {
  const Ref<OstrelApp> app = std::exchange(_app, nullptr);
  if (!app) return;
  app->GetEventManager().DetachListener(this, StoreManagerV2::StorePurchasedSuccessful.name);
  app->GetEventManager().DetachListener(this, StoreManagerV2::FailPurchasedRefreshedOfferEvent.name);
  Rewards.clear();
}

bool GachaPurchaseController::HandleEvent(const IEvent& event) {
  waitingOnTransaction = false;
  if (event.Is(StoreManagerV2::FailPurchasedRefreshedOfferEvent)) Rewards.clear();
  return false;
}

// Who comes back from a payment that never answers is not kept waiting. The server always answers, and until
// then the parcel before would be taken for the new one.
void GachaPurchaseController::OnApplicationPause(bool paused) {
  if (waitingOnTransaction && _isPayment) waitingOnTransaction = paused;
}

void GachaPurchaseController::PurchaseOffer(const Offer& offer) {
  if (std::exchange(waitingOnTransaction, true)) return;
  _isPayment = offer->IsIAP();
  if (!_app->GetStoreManagerV2().PurchaseOffer(offer, true)) waitingOnTransaction = false;
}

void GachaPurchaseController::OpenGachaUI(const std::vector<Reward>& rewards, const std::string& productId) {
  Rewards = rewards;
  isUnwrapped = false;
  if (!std::exchange(gachaOpened, true)) GachaMomentUIHub::Show(productId);
}
