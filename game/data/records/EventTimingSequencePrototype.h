#pragma once

#include "game/data/records/Prototype.h"

// A sequence of intervals in which an event is on or off. All times are in seconds.
class EventTimingSequencePrototype : public Prototype {
 public:
  struct Interval {
    bool State = false;
    AtLeast<1, int64_t> Duration;
    bool operator==(const Interval&) const = default;
    static Interval FromJson(const Json::Value& value);
    Json::Value IntervalToJson() const;
    static void Describe(Type<Interval>& type);
  };

  std::vector<Interval> Intervals;

  int64_t Duration() const;  // of all intervals
  bool HasStates(bool desiredState) const;
  bool HasActiveStates() const { return HasStates(true); }
  bool HasInactiveStates() const { return HasStates(false); }

  static void Describe(Type<EventTimingSequencePrototype>& type);
};
