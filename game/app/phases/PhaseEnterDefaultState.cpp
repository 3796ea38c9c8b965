#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"

namespace {

// Decides where the player goes, unless this has been decided already.
class PhaseEnterDefaultState final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    auto& app = static_cast<OstrelApp&>(hostApp);
    if (BeginTutorial(app)) return TrackingManager::Current().TrackFTUEStart();
    const std::optional<TransitionInfo>& next = app.GetNextTransition();
    if (!next || !next->NextState) app.SwitchToDefaultState();
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }

 private:
  // Not if the player has left the tutorial's first battle for another scene.
  static bool BeginTutorial(const OstrelApp& app) {
    const ProfileData& player = app.GetProfile().ProfileData();
    const bool isInFirstBattle =
        player.HasSeen("FTUE_EnteredFirstBattle") && !player.HasSeen(FTUESeenFlags::FirstBattleCompleted);
    return !isInFirstBattle && app.GetFTUEManager().TriggerEvent("InitPhase");
  }
};
const Json::Registered<PhaseEnterDefaultState> registered;

}  // namespace
