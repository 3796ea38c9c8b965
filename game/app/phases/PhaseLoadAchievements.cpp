#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/system/services/AndroidAchievementManager.h"

namespace {

class PhaseLoadAchievements final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    static_cast<OstrelApp&>(hostApp).GetAndroidAchievementManager().GetAchievementsFromServer(
        {this, [this] { _isLoaded = true; }});
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override {
    if (!_isLoaded) return PhaseResponse::Normal;
    LoggingManager::Log("Exiting PhaseLoadAchievements...");
    return PhaseResponse::Finished;
  }

 private:
  bool _isLoaded = false;
};
const Json::Registered<PhaseLoadAchievements> registered;

}  // namespace
