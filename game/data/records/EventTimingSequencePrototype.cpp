#include "game/data/records/EventTimingSequencePrototype.h"

static const Json::Registered<EventTimingSequencePrototype> registered;

void EventTimingSequencePrototype::Interval::Describe(Type<Interval>& type) {
  JSON_FIELDS(Interval, State, Duration);
}

EventTimingSequencePrototype::Interval EventTimingSequencePrototype::Interval::FromJson(
    const Json::Value& value) {
  return ReadData<Interval>(value);
}

Json::Value EventTimingSequencePrototype::Interval::IntervalToJson() const {
  return Json::FieldOf<Interval>::Write(*this);
}

void EventTimingSequencePrototype::Describe(Type<EventTimingSequencePrototype>& type) {
  type.Base<Prototype>();
  type.Field("Sequence", &EventTimingSequencePrototype::Intervals);
}

int64_t EventTimingSequencePrototype::Duration() const {
  int64_t sum = 0;
  for (const Interval& interval : Intervals) sum += interval.Duration;
  return sum;
}

bool EventTimingSequencePrototype::HasStates(bool desiredState) const {
  return std::ranges::find(Intervals, desiredState, &Interval::State) != Intervals.end();
}
