#include "game/data/records/ScheduledEvent.h"

#include "game/cellar/ServerTime.h"

namespace {

bool IsOpen(const ScheduledEvent& event) {
  return event.IsEventOpen(ServerTime::Now);
}

int64_t Urgency(const ScheduledEvent& event) {
  return -event.GetTimeRemainingForCurrentState(ServerTime::Now);
}

int Sign(std::strong_ordering order) {
  return (order > 0) - (order < 0);
}

}  // namespace

int ScheduledEvent::TimeSortComparer(const ScheduledEvent& a, const ScheduledEvent& b) {
  return Sign(std::tuple(IsOpen(a), Urgency(a), a.Campaign->Order) <=>
              std::tuple(IsOpen(b), Urgency(b), b.Campaign->Order));
}

int ScheduledEvent::OrderSortComparer(const ScheduledEvent& a, const ScheduledEvent& b) {
  return Sign(std::tuple(IsOpen(a), a.Campaign->Order, Urgency(a)) <=>
              std::tuple(IsOpen(b), b.Campaign->Order, Urgency(b)));
}
