#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"
#include "game/store/StoreManagerV2.h"

namespace {

// Loads the store's offers, and the prices of those that cost real money.
class PhaseIAPCatalogLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                         "Downloading In-app Purchases Catalog...");
    StoreManagerV2& store = static_cast<OstrelApp&>(hostApp).GetStoreManagerV2();
    const Action<> done(this, [this] { --_missing; });
    store.ReloadRefreshesData(done);
    if (hostApp.GetNetworkManager().IsNetworkReachable()) return store.LoadIAPCatalog(done);
    LoggingManager::Log("Network unreachable. Can not initialized IAP plugins");
    store.RefreshOffers(done, done);
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override {
    return _missing > 0 ? PhaseResponse::Normal : PhaseResponse::Finished;
  }

 private:
  int32_t _missing = 2;
};
const Json::Registered<PhaseIAPCatalogLoad> registered;

}  // namespace
