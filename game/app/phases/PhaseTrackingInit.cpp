#include "game/analytics/TrackingManager.h"
#include "game/cellar/Files.h"
#include "game/shell/BaseApp.h"

namespace {

// Tells analytics which versions are in use.
class PhaseTrackingInit final : public Phase {
 public:
  void Setup(BaseApp& app) override {
    TrackingManager& tracking = TrackingManager::Current();
    tracking.SetTransactionVersion(app.GetVersion(Versions::TransactionVersion).value_or(""));
    tracking.SetPlatformVersion(app.GetVersion(Versions::PlatformVersion).value_or(""));
    tracking.GlobalTrack("PhaseGameInit", 1, "Start");
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseTrackingInit> registered;

}  // namespace
