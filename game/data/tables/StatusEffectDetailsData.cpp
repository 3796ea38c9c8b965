#include "game/data/tables/StatusEffectDetailsData.h"

void StatusEffectDetailsEntry::Describe(Type<StatusEffectDetailsEntry>& type) {
  JSON_FIELDS(StatusEffectDetailsEntry, Icon, Description);
}

std::shared_ptr<const StatusEffectDetailsEntry> StatusEffectDetailsData::GetStatusEffectDetails(
    std::string_view type, std::string_view subtype, float value) const {
  const auto entry = Rows().find(GenerateKey(type, subtype, value));
  if (entry != Rows().end()) return Share(entry->second);
  constexpr const char* missing = "combathud_statusicon_NotFound";
  return std::make_shared<const StatusEffectDetailsEntry>(StatusEffectDetailsEntry{{missing}, {missing}});
}

std::string StatusEffectDetailsData::GenerateKey(std::string_view type, std::string_view subtype,
                                                 float value) {
  std::string key(type);
  key += subtype;
  if (value != 0) key += value > 0 ? "Positive" : "Negative";
  return key;
}
