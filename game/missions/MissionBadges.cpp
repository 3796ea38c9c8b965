// The badges for missions.
#include "game/common/OstrelApp.h"
#include "game/profile/MissionInstance.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

// Counts the missions in the screen's list that are in one of the "categories" and one of the "states". If
// either of these is empty, it allows everything.
class MissionsBadgeInput final : public CountingBadgeInput {
 public:
  static void Describe(Type<MissionsBadgeInput>& type) {
    type.Base<BadgeInput>();
    JSON_FIELDS(MissionsBadgeInput, categories, states);
  }
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const MissionListBadgeContext>(context);
    CountOn({Profile::CurrencyChangedEventName.name, Profile::ProfileLoadedEventName.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    if (!_context) return 0;
    return std::ranges::count_if(_context->GetMissions(), [&](const auto& mission) {
      return HasWantedState(*mission) && HasWantedCategory(*mission, app.GetProtoDB());
    });
  }
  bool HasWantedState(const MissionInstance& mission) const {
    return states.empty() || std::ranges::count(states, mission.State) > 0;
  }
  bool HasWantedCategory(const MissionInstance& mission, const ProtoDBManager& protoDB) const {
    if (categories.empty()) return true;
    const std::shared_ptr<const MissionPrototype> proto = mission.GetPrototype(protoDB);
    return proto && std::ranges::count(categories, proto->Category) > 0;
  }

  std::shared_ptr<const MissionListBadgeContext> _context;
  std::vector<MissionCategory> categories;
  std::vector<MissionInstance::MissionState> states;
};

const Json::Registered<MissionsBadgeInput> missions;

}  // namespace
