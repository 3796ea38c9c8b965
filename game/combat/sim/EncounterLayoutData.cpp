#include "game/combat/sim/EncounterLayoutData.h"

void EncounterLayoutData::Describe(Type<EncounterLayoutData>& type) {
  JSON_FIELDS(EncounterLayoutData, DefenderStatusEffects, Defenders);
}

// An empty list is saved as null.
Json::Builder EncounterLayoutData::Save() const {
  const Json::Builder data = Json::TypeInfo::Of<EncounterLayoutData>().Write(this);
  for (const std::string& key : data.MemberNames()) {
    if (data.Item(key).IsEmpty()) data.Set(key, Json::Value());
  }
  return data;
}
