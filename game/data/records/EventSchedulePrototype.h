#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/InflatedTimingSequence.h"

// When a live event opens and closes. All times are server time in seconds.
class EventSchedulePrototype : public Prototype {
 public:
  JSON_MEMBER_ENUM(ProgressResetMechanism, Never, EndInterval, EndSchedule, EndDay, RegularIntervals);
  static constexpr int64_t EndOfTime = 221845392000;  // the year 9000

  bool Active = false;
  AtLeast<0, int64_t> TimeWindowStart;
  AtLeast<0, int64_t> TimeWindowSize;  // 0: never ends
  Id<EventTimingSequencePrototype> SequenceID;
  int32_t SequenceRepeat = 0;  // after the first time; below 0: for the whole window
  Id<CampaignPrototype> CampaignId;
  std::string MapId;  // the map set of one of the campaign's chapters
  ProgressResetMechanism ResetMechanism = ProgressResetMechanism::Never;
  AtLeast<0, int64_t> ProgressResetInterval;

  const std::string& ID() const { return ProtoID; }
  const std::shared_ptr<const CampaignPrototype>& Campaign() const { return _campaign; }
  const ::CampaignMap* CampaignMap() const {
    return _campaign ? _campaign->GetCampaignMapForMapSetID(MapId) : nullptr;
  }
  const InflatedTimingSequence& TimingSequence() const { return _timingSequence; }

  // When the event first appears: at its own time, or else `subsequentDaysToView` days before it opens.
  int64_t VisibleAt(int32_t subsequentDaysToView) const;
  int64_t TimeWindowEnd() const;
  bool TimeWindowExtendsToEndOfTime() const { return TimeWindowSize <= 0; }
  int64_t SequenceEndTime() const { return TimeWindowStart + _timingSequence.FullSequenceDuration(); }
  int64_t FirstActiveEventStartTime() const {
    return TimeWindowStart + _timingSequence.FirstActiveEventRelativeStartTime();
  }
  int64_t LastActiveEventEndTime() const {
    return TimeWindowStart + _timingSequence.LastActiveEventRelativeEndTime();
  }

  bool IsSequenceActiveAt(int64_t t) const { return TimeWindowStart <= t && t < SequenceEndTime(); }
  bool IsSequenceActiveWithUpcomingActiveEventsAt(int64_t t) const;
  bool GetSequenceStateAt(int64_t t) const;
  std::optional<int64_t> TryGetTimeOfNextState(int64_t tFrom, bool desiredState,
                                               bool includeCurrentState) const;

  bool ContainsMap(std::string_view mapId) const;
  bool MapContainsNodeWithScriptedBattleID(const ProtoDBManager& protoDB,
                                           std::string_view scriptedBattleId) const;

  static void Describe(Type<EventSchedulePrototype>& type);

  // --- used only by tests so far
  int64_t SequenceStartTime() const { return TimeWindowStart; }
  bool IsActiveAt(int64_t t) const { return TimeWindowStart <= t && t < TimeWindowEnd(); }
  bool IsActiveWithin(int64_t t0, int64_t t1) const { return IsActiveAt(t0) || IsActiveAt(t1); }
  bool AreEventsActiveWithin(int64_t t0, int64_t t1) const {
    return FirstActiveEventStartTime() <= t0 && t1 < LastActiveEventEndTime();
  }
  int64_t GetTimeOfNextState(int64_t tFrom, bool desiredState, bool includeCurrentState) const {  // 0: never
    return TryGetTimeOfNextState(tFrom, desiredState, includeCurrentState).value_or(0);
  }
  // The first normal map of a campaign is always unlocked.
  bool MapIsUnlocked() const { return _campaign != nullptr; }

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;

  int64_t _visibleAt = 0;
  std::shared_ptr<const CampaignPrototype> _campaign;
  InflatedTimingSequence _timingSequence;
};
