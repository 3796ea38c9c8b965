#include "game/app/OstrelApp.h"

namespace {

// Decides where the player goes, unless that is settled already.
class PhaseEnterDefaultState final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    auto& app = static_cast<OstrelApp&>(hostApp);
    // later: FTUEManager may take over with the trigger "InitPhase", unless the player left during the
    // tutorial's first battle (has seen "FTUE_EnteredFirstBattle", but not "FTUEFirstBattleComplete")
    const std::optional<TransitionInfo>& next = app.GetNextTransition();
    if (!next || !next->NextState) app.SwitchToDefaultState();
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseEnterDefaultState> registered;

}  // namespace
