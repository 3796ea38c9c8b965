#include "game/app/OstrelApp.h"
#include "game/app/services/MusicManager.h"

namespace {

constexpr const char* loadingMusic = "backgroundMusicAssetLoading";

class PhasePlayInitialBackgroundMusic final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    MusicManager& music = static_cast<OstrelApp&>(hostApp).GetMusicManager();
    if (music.HasMusicTrack(loadingMusic)) music.PlayMusic(music.GetMusicTrack(loadingMusic), true, 3, true);
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhasePlayInitialBackgroundMusic> registered;

}  // namespace
