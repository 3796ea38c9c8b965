#include "game/app/BaseApp.h"

namespace {

// Tells analytics which versions are played.
class PhaseTrackingInit final : public Phase {
 public:
  void Setup(BaseApp&) override {
    // later: TrackingManager gets the versions "TransactionVersion" and "PlatformVersion", and counts the
    // start
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseTrackingInit> registered;

}  // namespace
