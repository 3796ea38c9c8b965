// The badge for live events.
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/events/EventScheduleManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

// Counts the live events in the screen's list that are open and that the player has not looked at.
class LiveEventsBadgeInput final : public CountingBadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const LiveEventListBadgeContext>(context);
    using Schedules = EventScheduleManager;
    CountOn({EventSeenTracking::SeenDataUpdatedMessage.name,
             Schedules::LiveEventScheduleActivatedMessage.name,
             Schedules::LiveEventScheduleDeactivatedMessage.name, Schedules::LiveEventOpenedMessage.name,
             Schedules::LiveEventClosedMessage.name});
    OnUpdated();
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    if (!_context) return 0;
    const int64_t now = ServerTime::Now;
    return std::ranges::count_if(_context->GetLiveEvents(), [&](const ScheduledEvent& event) {
      return event.IsEventOpen(now) && !EventSeenTracking::WasEventSeen(app.GetOptionsManager(), now, event);
    });
  }

  std::shared_ptr<const LiveEventListBadgeContext> _context;
};

const Json::Registered<LiveEventsBadgeInput> liveEvents;

}  // namespace
