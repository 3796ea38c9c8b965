// The badge of the daily gifts.
#include "game/common/OstrelApp.h"
#include "game/profile/LoginRewardManager.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

// 1 while today's reward can be collected.
class LoginRewardsBadgeInput final : public CountingBadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({LoginRewardManager::LoginRewardDataLoadedEvent.name,
             LoginRewardManager::LoginRewardProfileDataUpdatedEvent.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    const LoginRewardManager& rewards = app.GetLoginRewardManager();
    return rewards.CanCollectDailyLoginReward() && rewards.NumberOfRewardsInCurrentMonth() > 0;
  }
};

const Json::Registered<LoginRewardsBadgeInput> loginRewards;

}  // namespace
