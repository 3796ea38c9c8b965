// The badge of the store.
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

// 1 until the player has opened the store today.
class StoreBadgeInput final : public CountingBadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({Profile::ProfileLoadedEventName.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override { return !app.GetStoreManagerV2().SeenStoreToday(); }
};

const Json::Registered<StoreBadgeInput> store;

}  // namespace
