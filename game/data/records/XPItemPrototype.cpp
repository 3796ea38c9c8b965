#include "game/data/records/XPItemPrototype.h"

static const Json::Registered<XPItemPrototype> registered;

void XPItemPrototype::Describe(Type<XPItemPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(XPItemPrototype, Name, Description, Icon, Rank, DamageType, XPValue, XPSCRatio,
              DamageTypeBonus);
}

void XPItemPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  DamageType = AsEnum<BattleWords::DamageType>(data["DamageType"]);
}
