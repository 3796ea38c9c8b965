#pragma once

#include "game/data/tables/IStaticData.h"

class LocalizationManager;
class MoveData;
class SynergyPrototype;

// If a team has this many pairs of the bond, each hero in these pairs gets the move.
struct BondLevel {
  AtLeast<1> BondCount;
  int32_t Priority = 0;
  MoveId MoveID;
  static void Describe(Type<BondLevel>& type);
};

struct BondEntry {
  std::string BondID;
  std::vector<Id<SynergyPrototype>> SynergyList;  // a pair has one hero with the first, one with the second
  bool FilterUniques = false;
  std::vector<BondLevel> LevelList;
  static void Describe(Type<BondEntry>& type);
};

class BondData : public StaticTable<std::vector<BondEntry>> {
 public:
  const std::vector<BondEntry>& BondEntries() const { return Rows(); }
  std::shared_ptr<const BondEntry> GetBondEntry(std::string_view id) const;  // or null
  std::vector<std::string> GetBondsForSynergies(const std::vector<std::string>& synergies) const;

  // For the filter of the team screens: a list with "Show All" and all bonds, and for each move's name, the
  // index of its bond in that list (combat/rules/MoveData.cpp).
  std::vector<std::string> GetBondIDList() const;
  Json::OrderedMap<int32_t> GetMoveNameToIndexDict(const MoveData& moves,
                                                   const LocalizationManager& loc) const;
  std::vector<std::string> GetMoveNameList(const MoveData& moves, const LocalizationManager& loc) const;
};
