#include "game/data/records/PvPEventDataPrototype.h"

static const Json::Registered<PvPEventDataPrototype> registered;

void PvPEventDataPrototype::Describe(Type<PvPEventDataPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(PvPEventDataPrototype, campaignId, matchmakingId, ladderId, initialPoints);
  type.Field("ScheduleProtoId", &PvPEventDataPrototype::scheduleId);
  type.Field("arenaType", &PvPEventDataPrototype::arenaCustomType);
}

void PvPEventDataPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  if (data["arenaType"].IsNull())
    throw std::invalid_argument("The tournament " + ProtoID + " has no arenaType");
  const std::optional<int32_t> known = EnumTableOf(ArenaType()).Find(arenaCustomType);
  arenaType = known ? static_cast<ArenaType>(*known) : ArenaType::Custom;
  if (known) arenaCustomType.clear();
}

std::string PvPEventDataPrototype::ArenaTypeAsString() const {
  return arenaType == ArenaType::Custom ? arenaCustomType : std::string(Json::NameOf(arenaType));
}

std::shared_ptr<const PvPEventDataPrototype> PvPEventDataPrototype::Make(std::string_view id,
                                                                         const Json::Value& record,
                                                                         const ProtoDBManager& protoDB) {
  const auto event = std::make_shared<PvPEventDataPrototype>(ReadData<PvPEventDataPrototype>(record));
  event->ProtoID = id;
  event->OnSetup(record, protoDB);
  return event;
}
