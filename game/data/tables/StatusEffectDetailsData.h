#pragma once

#include "game/data/tables/IStaticData.h"

struct StatusEffectDetailsEntry {
  SpriteId Icon;
  TextId Description;
  static void Describe(Type<StatusEffectDetailsEntry>& type);
};

// The icon and description of status effects that do not have their own.
class StatusEffectDetailsData : public StaticTable<Json::OrderedMap<StatusEffectDetailsEntry>> {
 public:
  // Never null: an unknown effect gets the icon for missing pictures.
  std::shared_ptr<const StatusEffectDetailsEntry> GetStatusEffectDetails(std::string_view type,
                                                                         std::string_view subtype,
                                                                         float value) const;
  // For example, ("StatModifier", "Speed", -10) gives "StatModifierSpeedNegative".
  static std::string GenerateKey(std::string_view type, std::string_view subtype, float value);
};
