#include "game/app/OstrelApp.h"
#include "game/assets/audio/MusicManager.h"

namespace {

class PhasePlayInitialBackgroundMusic final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    static_cast<OstrelApp&>(hostApp).GetMusicManager().PlayTrackIfKnown(MusicManager::LoadingTrack);
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhasePlayInitialBackgroundMusic> registered;

}  // namespace
