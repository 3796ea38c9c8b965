#pragma once

#include "game/data/tables/IStaticData.h"

class GearPrototype;

// The pieces of gear for each hero.
class CharacterGearData : public StaticTable<Json::OrderedMap<std::vector<Id<GearPrototype>>>> {
 public:
  using GearList = std::vector<Id<GearPrototype>>;

  // Null if the hero has no list.
  std::shared_ptr<const GearList> GetCharacterGear(std::string_view characterProtoId) const;
  std::vector<std::string> GetCharacterList() const { return KeysOf(Rows()); }
};
