#include "game/data/records/EventSchedulePrototype.h"

#include "game/data/records/ProtoDBManager.h"

static const Json::Registered<EventSchedulePrototype> registered;

void EventSchedulePrototype::Describe(Type<EventSchedulePrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(EventSchedulePrototype, Active, TimeWindowStart, TimeWindowSize, SequenceID, SequenceRepeat,
              CampaignId, MapId, ProgressResetInterval);
  type.Field("VisibleAt", &EventSchedulePrototype::_visibleAt);
  type.Field("ProgressResetMechanism", &EventSchedulePrototype::ResetMechanism);
}

void EventSchedulePrototype::OnSetup(const Json::Value&, const ProtoDBManager& protoDB) {
  _campaign = protoDB.GetPrototype<CampaignPrototype>(CampaignId);
  _timingSequence = InflatedTimingSequence(protoDB.GetPrototype<EventTimingSequencePrototype>(SequenceID),
                                           SequenceRepeat, TimeWindowEnd() - TimeWindowStart);
}

int64_t EventSchedulePrototype::VisibleAt(int32_t subsequentDaysToView) const {
  const int64_t own = std::min<int64_t>(TimeWindowStart, _visibleAt);
  return own > 0 ? own : TimeWindowStart - std::max<int64_t>(0, subsequentDaysToView) * 24 * 60 * 60;
}

int64_t EventSchedulePrototype::TimeWindowEnd() const {
  if (TimeWindowExtendsToEndOfTime() || TimeWindowStart > EndOfTime - TimeWindowSize) return EndOfTime;
  return TimeWindowStart + TimeWindowSize;
}

bool EventSchedulePrototype::IsSequenceActiveWithUpcomingActiveEventsAt(int64_t t) const {
  return !_timingSequence.HasNoSequenceData() && _timingSequence.SequenceData()->HasActiveStates() &&
         TimeWindowStart <= t && t < LastActiveEventEndTime();
}

bool EventSchedulePrototype::GetSequenceStateAt(int64_t t) const {
  return _timingSequence.TryGetStateAt(t - TimeWindowStart).value_or(false);
}

std::optional<int64_t> EventSchedulePrototype::TryGetTimeOfNextState(int64_t tFrom, bool desiredState,
                                                                     bool includeCurrentState) const {
  const std::optional<int64_t> relative =
      _timingSequence.TryGetTimeOfNextState(tFrom - TimeWindowStart, desiredState, includeCurrentState);
  if (!relative) return std::nullopt;
  return TimeWindowStart + *relative;
}

bool EventSchedulePrototype::ContainsMap(std::string_view mapId) const {
  const ::CampaignMap* map = CampaignMap();
  return map && map->GetModeForMapID(mapId) >= 0;
}

bool EventSchedulePrototype::MapContainsNodeWithScriptedBattleID(const ProtoDBManager& protoDB,
                                                                 std::string_view scriptedBattleId) const {
  const ::CampaignMap* map = CampaignMap();
  return map && !map->GetMapIDForBattle(protoDB, scriptedBattleId).empty();
}
