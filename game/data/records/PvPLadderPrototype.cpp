#include "game/data/records/PvPLadderPrototype.h"

static const Json::Registered<PvPLadderPrototype> registered;

void PvPLadderPrototype::Describe(Type<PvPLadderPrototype>& type) {
  type.Base<Prototype>();
}

void PvPLadderPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  if (data.IsArray()) ArenaLadderData.ReloadData(data);
}
