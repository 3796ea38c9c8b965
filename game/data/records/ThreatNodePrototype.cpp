#include "game/data/records/ThreatNodePrototype.h"

static const Json::Registered<ThreatNodePrototype> registered;

void ThreatNodePrototype::Threat::Describe(::Type<Threat>& type) {
  JSON_FIELDS(Threat, ID, Description, ScriptedBattleID);
}

void ThreatNodePrototype::Describe(::Type<ThreatNodePrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(ThreatNodePrototype, Name, xPosition, yPosition, Type, ThreatPool);
}

const ThreatNodePrototype::Threat* ThreatNodePrototype::GetThreatById(std::string_view id) const {
  const auto threat = ThreatPool.find(id);
  return threat == ThreatPool.end() ? nullptr : &threat->second;
}
