#include "game/data/tables/CharacterGearData.h"

std::shared_ptr<const CharacterGearData::GearList> CharacterGearData::GetCharacterGear(
    std::string_view characterProtoId) const {
  const auto gear = Rows().find(characterProtoId);
  return gear == Rows().end() ? nullptr : Share(gear->second);
}
