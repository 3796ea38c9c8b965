#include "game/assets/audio/MusicManager.h"
#include "game/common/OstrelApp.h"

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
