#include "game/store/parcels/GachaPurchaseController.h"

#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaMomentUIHub.h"

static const Managed<GachaPurchaseController> managed({.madeAnew = true,
                                                       .setUp = &GachaPurchaseController::Setup,
                                                       .tearDown = &GachaPurchaseController::Teardown});

GachaPurchaseController& OstrelApp::GetGachaPurchaseController() const {
  return managed.Of(*this);
}

void GachaPurchaseController::Setup(OstrelApp& app) {
  EventManager& events = app.GetEventManager();
  const auto onFailed = [this] {
    waitingOnTransaction = false;
    Rewards.clear();
  };
  _heard.On(events, StoreManagerV2::StorePurchasedSuccessful,
            {this, [this] { waitingOnTransaction = false; }});
  _heard.On(events, StoreManagerV2::FailPurchasedRefreshedOfferEvent, {this, onFailed});
}

void GachaPurchaseController::Teardown() {
  _heard.End();
  Rewards.clear();
}

// A payment may never reply, so a player who comes back from one need not wait. Other purchases always get a
// reply. Until then, the game would take the last parcel for the new one, so it must wait.
void GachaPurchaseController::OnApplicationPause(bool paused) {
  if (waitingOnTransaction && _isPayment) waitingOnTransaction = paused;
}

void GachaPurchaseController::PurchaseOffer(const Offer& offer) {
  if (std::exchange(waitingOnTransaction, true)) return;
  _isPayment = offer->IsIAP();
  if (!App().GetStoreManagerV2().PurchaseOffer(offer, true)) waitingOnTransaction = false;
}

void GachaPurchaseController::OpenGachaUI(const std::vector<Reward>& rewards, const std::string& productId) {
  Rewards = rewards;
  isUnwrapped = false;
  if (!std::exchange(gachaOpened, true)) GachaMomentUIHub::Show(productId);
}
