#include "game/app/OstrelApp.h"

namespace {

// Decides where the player goes, unless that is settled already.
class PhaseEnterDefaultState final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    auto& app = static_cast<OstrelApp&>(hostApp);
    // later: nothing, when the player left in the middle of the tutorial's first battle
    // (ProfileData::HasSeen) later: nothing, when FTUEManager takes up the trigger "InitPhase"
    const std::optional<TransitionInfo>& next = app.GetNextTransition();
    if (!next || !next->NextState) app.SwitchToDefaultState();
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseEnterDefaultState> registered;

}  // namespace
