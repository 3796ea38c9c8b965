#include "game/combat/rules/StatusEffectRecord.h"

#include "game/data/tables/StatusEffectDetailsData.h"

void StatusEffectRecord::Describe(Type<StatusEffectRecord>& type) {
  JSON_FIELDS(StatusEffectRecord, DisplayStatusEffectIcon, Icon, Name, Description, VisibilityOrder,
              CanNotBeRemoved, CanBeCopied);
}

void StatusEffectRecord::TakeMissingFrom(const StatusEffectDetailsData& details, std::string_view type,
                                         std::string_view subType, float value) {
  const auto entry = details.GetStatusEffectDetails(type, subType, value);
  if (Icon.empty()) Icon = entry->Icon;
  if (Name.empty()) Name = entry->Description;
}

void StatusEffectRecord::ForgetWrongValues(const Json::Value& record) {
  if (record["VisibilityOrder"].IsNull()) VisibilityOrder = StatusEffectSnapshot::noVisibilityOrder;
  if (!record["CanNotBeRemoved"].IsBoolean()) CanNotBeRemoved = false;
  if (!record["CanBeCopied"].IsBoolean()) CanBeCopied = true;
}
