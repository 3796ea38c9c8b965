#include "game/data/records/InflatedTimingSequence.h"

InflatedTimingSequence::InflatedTimingSequence(
    std::shared_ptr<const EventTimingSequencePrototype> sequenceData, int32_t repeat,
    int64_t timeWindowDuration)
    : _sequenceData(std::move(sequenceData)), _repeat(repeat) {
  _period = _sequenceData ? _sequenceData->Duration() : 0;
  if (HasNoSequenceData()) return;

  // Compares whole periods first, because the period times all repetitions might overflow.
  const int64_t plays = int64_t{repeat} + 1;
  const bool fillsWindow = repeat < 0 || plays > timeWindowDuration / _period;
  _fullDuration = fillsWindow ? timeWindowDuration : plays * _period;
  CalculateIntervalCount();

  _firstActiveStart = TryGetTimeOfNextState(0, true, true).value_or(0);
  _lastActiveEnd = TryGetTimeOfPreviousState(_fullDuration, true, true).value_or(0);
}

void InflatedTimingSequence::CalculateIntervalCount() {
  const std::vector<Interval>& intervals = _sequenceData->Intervals;
  const int64_t wholePeriods = _fullDuration / _period;
  _intervalCount = wholePeriods * std::ssize(intervals);

  int64_t end = wholePeriods * _period;
  const Interval* last = nullptr;
  for (const Interval& interval : intervals) {
    if (end >= _fullDuration) break;
    ++_intervalCount;
    last = &interval;
    end += interval.Duration;
  }
  if (!last || end <= _fullDuration) return;
  _cutLastInterval = *last;
  _cutLastInterval->Duration = last->Duration - (end - _fullDuration);
}

std::optional<InflatedTimingSequence::Interval> InflatedTimingSequence::GetInterval(int64_t index) const {
  if (index < 0 || index >= _intervalCount) return std::nullopt;
  if (index == _intervalCount - 1 && _cutLastInterval) return _cutLastInterval;
  return _sequenceData->Intervals[index % std::ssize(_sequenceData->Intervals)];
}

std::optional<InflatedTimingSequence::Located> InflatedTimingSequence::TryGetIntervalAt(
    int64_t tRelative) const {
  if (HasNoSequenceData() || tRelative < 0 || tRelative >= _fullDuration) return std::nullopt;
  const int64_t wholePeriods = tRelative / _period;
  Located located{.index = wholePeriods * std::ssize(_sequenceData->Intervals),
                  .startTime = wholePeriods * _period};
  for (const Interval& interval : _sequenceData->Intervals) {
    if (located.startTime + interval.Duration > tRelative) {
      located.interval = *GetInterval(located.index);
      return located;
    }
    located.startTime += interval.Duration;
    ++located.index;
  }
  return std::nullopt;
}

std::optional<bool> InflatedTimingSequence::TryGetStateAt(int64_t tRelative) const {
  const std::optional<Located> located = TryGetIntervalAt(tRelative);
  if (!located) return std::nullopt;
  return located->interval.State;
}

std::optional<int64_t> InflatedTimingSequence::TryGetTimeOfNextState(int64_t tRelativeFrom, bool desiredState,
                                                                     bool includeCurrentInterval) const {
  if (!HasStates(desiredState)) return std::nullopt;
  const int64_t from = std::max<int64_t>(0, tRelativeFrom);
  const std::optional<Located> current = TryGetIntervalAt(from);
  if (!current) return std::nullopt;
  if (includeCurrentInterval && current->interval.State == desiredState) return from;

  int64_t start = current->startTime + current->interval.Duration;
  for (int64_t index = current->index + 1; index < _intervalCount && start < _fullDuration; ++index) {
    const Interval interval = *GetInterval(index);
    if (interval.State == desiredState) return start;
    start += interval.Duration;
  }
  return std::nullopt;
}

std::optional<int64_t> InflatedTimingSequence::TryGetTimeOfPreviousState(int64_t tRelativeFrom,
                                                                         bool desiredState,
                                                                         bool includeCurrentInterval) const {
  if (!HasStates(desiredState)) return std::nullopt;
  const int64_t from = std::min(tRelativeFrom, _fullDuration - 1);
  const std::optional<Located> current = TryGetIntervalAt(from);
  if (!current) return std::nullopt;
  if (includeCurrentInterval && current->interval.State == desiredState) return from;

  int64_t end = current->startTime;
  for (int64_t index = current->index - 1; const std::optional<Interval> interval = GetInterval(index);
       --index) {
    if (interval->State == desiredState) return end;
    end -= interval->Duration;
  }
  return std::nullopt;
}

std::optional<InflatedTimingSequence::Located> InflatedTimingSequence::TryGetNextInterval(
    int64_t tRelativeFrom, bool includeCurrentInterval) const {
  const std::optional<Located> current = TryGetIntervalAt(std::max<int64_t>(0, tRelativeFrom));
  if (!current || includeCurrentInterval) return current;
  return TryGetIntervalAt(current->startTime + current->interval.Duration);
}

std::optional<int64_t> InflatedTimingSequence::TryGetTimeOfNextStateSwitch(int64_t tRelativeFrom) const {
  return TryGetTimeOfNextState(tRelativeFrom, !TryGetStateAt(tRelativeFrom).value_or(false), false);
}
