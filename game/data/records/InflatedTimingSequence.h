#pragma once

#include "game/data/records/EventTimingSequencePrototype.h"

// A timing sequence that repeats within a window of time. Times are in seconds since the start of the window.
// Look-ups take the same time no matter how often the sequence repeats.
class InflatedTimingSequence {
 public:
  using Interval = EventTimingSequencePrototype::Interval;
  struct Located {
    Interval interval;
    int64_t index = 0;  // among all intervals in the window
    int64_t startTime = 0;
  };

  InflatedTimingSequence() = default;
  // `repeat` is how often it repeats after the first time; below 0 for the whole window.
  InflatedTimingSequence(std::shared_ptr<const EventTimingSequencePrototype> sequenceData, int32_t repeat,
                         int64_t timeWindowDuration);

  const std::shared_ptr<const EventTimingSequencePrototype>& SequenceData() const { return _sequenceData; }
  bool HasNoSequenceData() const { return _period <= 0; }
  int32_t Repeat() const { return _repeat; }
  int64_t FullSequenceDuration() const { return _fullDuration; }
  int64_t FirstActiveEventRelativeStartTime() const { return _firstActiveStart; }
  int64_t LastActiveEventRelativeEndTime() const { return _lastActiveEnd; }

  std::optional<Interval> GetInterval(int64_t index) const;
  std::optional<Located> TryGetIntervalAt(int64_t tRelative) const;
  std::optional<bool> TryGetStateAt(int64_t tRelative) const;
  // The start of the next interval with that state. If the current one counts and has it, the given time.
  std::optional<int64_t> TryGetTimeOfNextState(int64_t tRelativeFrom, bool desiredState,
                                               bool includeCurrentInterval) const;
  // The end of the previous interval with that state. If the current one counts and has it, the given time.
  std::optional<int64_t> TryGetTimeOfPreviousState(int64_t tRelativeFrom, bool desiredState,
                                                   bool includeCurrentInterval) const;
  std::optional<Located> TryGetNextInterval(int64_t tRelativeFrom, bool includeCurrentInterval) const;

  // --- used only by tests so far
  bool SequenceRepeatsForever() const { return _repeat < 0; }
  int64_t IntervalCount() const { return _intervalCount; }
  bool LastIntervalCutByTimeWindow() const { return _cutLastInterval.has_value(); }
  std::optional<int64_t> TryGetTimeOfNextStateSwitch(int64_t tRelativeFrom) const;

 private:
  void CalculateIntervalCount();
  bool HasStates(bool desiredState) const {
    return !HasNoSequenceData() && _sequenceData->HasStates(desiredState);
  }

  std::shared_ptr<const EventTimingSequencePrototype> _sequenceData;
  int32_t _repeat = 0;
  int64_t _period = 0;
  int64_t _fullDuration = 0;
  int64_t _intervalCount = 0;
  std::optional<Interval> _cutLastInterval;
  int64_t _firstActiveStart = 0;
  int64_t _lastActiveEnd = 0;
};
