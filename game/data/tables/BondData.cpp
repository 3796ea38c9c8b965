#include "game/data/tables/BondData.h"

void BondLevel::Describe(Type<BondLevel>& type) {
  JSON_FIELDS(BondLevel, BondCount, Priority, MoveID);
}

void BondEntry::Describe(Type<BondEntry>& type) {
  JSON_FIELDS(BondEntry, BondID, FilterUniques);
  type.Field("Synergies", &BondEntry::SynergyList);
  type.Field("Levels", &BondEntry::LevelList);
}

std::shared_ptr<const BondEntry> BondData::GetBondEntry(std::string_view id) const {
  const auto entry = std::ranges::find(Rows(), id, &BondEntry::BondID);
  return entry == Rows().end() ? nullptr : Share(*entry);
}

std::vector<std::string> BondData::GetBondsForSynergies(const std::vector<std::string>& synergies) const {
  std::vector<std::string> ids;
  for (const BondEntry& bond : Rows()) {
    if (std::ranges::find_first_of(bond.SynergyList, synergies) != bond.SynergyList.end())
      ids.push_back(bond.BondID);
  }
  return ids;
}

std::vector<std::string> BondData::GetBondIDList() const {
  std::vector<std::string> ids{"Show All"};
  for (const BondEntry& bond : Rows()) ids.push_back(bond.BondID);
  return ids;
}
