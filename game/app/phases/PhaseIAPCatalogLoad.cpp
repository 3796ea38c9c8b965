#include "game/app/OstrelApp.h"

namespace {

// Loads the store's offers.
class PhaseIAPCatalogLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                         "Downloading In-app Purchases Catalog...");
    // later: StoreManagerV2::ReloadRefreshesData, and LoadIAPCatalog or, without a network, RefreshOffers; it
    // has finished when both have called back
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseIAPCatalogLoad> registered;

}  // namespace
