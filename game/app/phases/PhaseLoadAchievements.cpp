#include "game/app/BaseApp.h"

namespace {

class PhaseLoadAchievements final : public Phase {
 public:
  void Setup(BaseApp&) override {
    // later: AndroidAchievementManager::GetAchievementsFromServer; it has finished when that has called back
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseLoadAchievements> registered;

}  // namespace
