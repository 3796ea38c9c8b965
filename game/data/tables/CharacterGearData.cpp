#include "game/data/tables/CharacterGearData.h"

std::shared_ptr<const CharacterGearData::GearList> CharacterGearData::GetCharacterGear(
    std::string_view characterProtoId) const {
  const auto gear = Rows().find(characterProtoId);
  return gear == Rows().end() ? nullptr : Share(gear->second);
}

std::vector<std::string> CharacterGearData::GetCharacterList() const {
  std::vector<std::string> heroes;
  for (const auto& [hero, gear] : Rows()) heroes.push_back(hero);
  return heroes;
}
