#include "game/profile/BondManager.h"

#include "game/combat/rules/MoveData.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/SynergyPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"

namespace {

// Null if the bond has no level for this number of pairs.
const BondLevel* GetBondLevel(const BondEntry& bond, int32_t count) {
  const auto level = std::ranges::find(bond.LevelList, count, &BondLevel::BondCount);
  return level == bond.LevelList.end() ? nullptr : &*level;
}

int32_t GetMaxCountForBond(const BondEntry& bond) {
  int32_t most = 1;
  for (const BondLevel& level : bond.LevelList) most = std::max<int32_t>(most, level.BondCount);
  return most;
}

bool Joins(const BondEntry& bond, const CharacterPrototype& one, const CharacterPrototype& other) {
  const auto& sides = bond.SynergyList;
  return sides.size() >= 2 && std::ranges::count(one.Synergies, sides[0]) > 0 &&
         std::ranges::count(other.Synergies, sides[1]) > 0;
}

std::vector<BondManager::Pair> PairsOf(const BondManager::Team& team) {
  std::vector<BondManager::Pair> pairs;
  for (size_t i = 0; i < team.size(); ++i) {
    for (size_t j = i + 1; j < team.size(); ++j) pairs.push_back({team[i], team[j], std::nullopt});
  }
  return pairs;
}

}  // namespace

int32_t BondManager::MinimumRank() const {
  return _design.config.bondsActivationRank;
}

// --- two heroes

std::vector<const BondEntry*> BondManager::FindActiveBonds(const Pair& pair) const {
  std::vector<const BondEntry*> found;
  if (!pair.first || !pair.second || !pair.first->GetPrototype() || !pair.second->GetPrototype())
    return found;
  const CharacterPrototype &a = *pair.first->GetPrototype(), &b = *pair.second->GetPrototype();
  for (const BondEntry& bond : _design.progression.BondData().BondEntries()) {
    if (!Joins(bond, a, b) && !Joins(bond, b, a)) continue;
    if (!bond.FilterUniques || !ShareUniqueSynergy(pair)) found.push_back(&bond);
  }
  return found;
}

bool BondManager::ShareUniqueSynergy(const Pair& pair) const {
  return std::ranges::any_of(pair.first->GetPrototype()->Synergies, [&](const std::string& id) {
    if (std::ranges::count(pair.second->GetPrototype()->Synergies, id) == 0) return false;
    const auto synergy = _design.protoDB.GetPrototype<SynergyPrototype>(id);
    return synergy && synergy->Unique;
  });
}

// Empty if the level's move does not exist.
std::optional<Bond> BondManager::MakeBond(const BondCount& count) const {
  const auto move =
      _design.progression.MoveData().GetMoveById(GetBondLevel(*count.bond, count.Count)->MoveID);
  if (!move) return std::nullopt;
  const bool isActive =
      std::ranges::all_of(count.Characters, [this](const Character& one) { return HasRankForBonds(*one); });
  return Bond{isActive, count.Count > 1, {count.bond->BondID, move}, count.Characters};
}

// --- a team

// In the order in which the bonds are first found. A bond never counts more pairs than its levels need.
std::vector<BondManager::BondCount> BondManager::CountPairs(const Team& team) const {
  std::vector<BondCount> totals;
  for (const Pair& pair : PairsOf(team)) {
    for (const BondEntry* bond : FindActiveBonds(pair)) {
      auto total = std::ranges::find(totals, bond, &BondCount::bond);
      if (total == totals.end()) total = totals.insert(total, {bond});
      if (total->Count == GetMaxCountForBond(*bond)) continue;
      ++total->Count;
      for (const Character& one : {pair.first, pair.second}) {
        if (std::ranges::count(total->Characters, one) == 0) total->Characters.push_back(one);
      }
    }
  }
  return totals;
}

// The bond with the most pairs wins, then the one with the higher priority, then the later one.
std::optional<Bond> BondManager::GetTeamBond(const Team& team) const {
  std::optional<BondCount> best;
  const auto weight = [](const BondCount& total) {
    return std::pair(total.Count, GetBondLevel(*total.bond, total.Count)->Priority);
  };
  for (const BondCount& total : CountPairs(team)) {
    if (total.Count < 2 || !GetBondLevel(*total.bond, total.Count)) continue;
    if (!best || weight(total) >= weight(*best)) best = total;
  }
  return best ? MakeBond(*best) : std::nullopt;
}

std::vector<BondManager::Pair> BondManager::GetPairs(const Team& team) const {
  const std::optional<Bond> teamBond = GetTeamBond(team);
  std::vector<Pair> pairs = PairsOf(team);
  for (Pair& pair : pairs) {
    std::vector<const BondEntry*> bonds = FindActiveBonds(pair);
    std::erase_if(bonds, [&](const BondEntry* bond) {
      return !GetBondLevel(*bond, 1) || (teamBond && bond->BondID == teamBond->BondInfo.BondId);
    });
    const auto best = std::ranges::max_element(
        bonds, {}, [](const BondEntry* bond) { return GetBondLevel(*bond, 1)->Priority; });
    if (best != bonds.end()) pair.bond = MakeBond({*best, 1, {pair.first, pair.second}});
  }
  return pairs;
}

std::vector<Bond> BondManager::GetBondsForSuperteam(const Team& team) const {
  std::vector<Bond> bonds;
  if (std::optional<Bond> teamBond = GetTeamBond(team)) bonds.push_back(std::move(*teamBond));
  for (Pair& pair : GetPairs(team)) {
    if (pair.bond) bonds.push_back(std::move(*pair.bond));
  }
  return bonds;
}

RuleList<MoveModel> BondManager::GetBondMovesForCharacterInSuperteam(const Character& character,
                                                                     const Team& team) const {
  RuleList<MoveModel> moves;
  for (const Bond& bond : GetBondsForSuperteam(team)) {
    if (bond.IsActive && std::ranges::count(bond.Characters, character) > 0)
      moves.push_back(bond.BondInfo.Move);
  }
  return moves;
}
