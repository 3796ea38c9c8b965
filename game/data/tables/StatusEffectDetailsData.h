#pragma once

#include "game/data/tables/IStaticData.h"

struct StatusEffectDetailsEntry {
  SpriteId Icon;
  TextId Description;
  static void Describe(Type<StatusEffectDetailsEntry>& type);
};

// How status effects look and are called that do not say it themselves.
class StatusEffectDetailsData : public StaticTable<Json::OrderedMap<StatusEffectDetailsEntry>> {
 public:
  // Never null: what is not in the table looks like a missing icon.
  std::shared_ptr<const StatusEffectDetailsEntry> GetStatusEffectDetails(std::string_view type,
                                                                         std::string_view subtype,
                                                                         float value) const;
  // ("StatModifier", "Speed", -10): "StatModifierSpeedNegative"
  static std::string GenerateKey(std::string_view type, std::string_view subtype, float value);
};
