// The badges for alliances.
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceMissionController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/badges/BadgeInput.h"

namespace {

// How many players ask to join, as of the last reply about the alliance.
class AllianceRequestsBadgeInput final : public BadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    ListenTo({requestCountChanged.name});
    SetValue(App().GetAllianceController().GetAllianceCacheProfile().NumRequests());
  }

 private:
  static constexpr EventName<int32_t> requestCountChanged = AllianceCacheProfile::UpdateAllianceRequestValue;

  void OnEvent(const IEvent& event) override {
    const int32_t* count = event.Read(requestCountChanged);
    if (!count || *count == Value()) return;
    SetValue(*count);
    OnUpdated();
  }
};

// Adds 1 while a reward of the alliance's mission can be collected, and 1 for a mission not seen yet.
class UncollectedAllianceGoalsBadgeInput final : public BadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    ListenTo({AllianceMissionController::AllianceMissionsRefreshName.name,
              AllianceCacheProfile::IsAllianceCacheProfileUpdatedEvent.name});
    SetValue(Count());
  }

 private:
  int32_t Count() const {
    const OstrelApp& app = App();
    if (!app.GetAllianceController().GetAllianceCacheProfile().IsInAlliance()) return ClampValue(0);
    const AllianceMissionController& missions = app.GetAllianceMissionController();
    return ClampValue(int64_t{missions.HasUnclaimedGoal()} + !missions.HasSeenNewMissions());
  }
  void OnEvent(const IEvent&) override {
    if (Count() == Value()) return;
    SetValue(Count());
    OnUpdated();
  }
};

const Json::Registered<AllianceRequestsBadgeInput> allianceRequests;
const Json::Registered<UncollectedAllianceGoalsBadgeInput> uncollectedAllianceGoals;

}  // namespace
