#pragma once

#include "game/profile/CharacterInstance.h"
#include "game/profile/SuperteamInstance.h"

struct BondEntry;

struct BondInfo {
  std::string BondId;
  std::shared_ptr<const MoveModel> Move;  // each hero of the bond has it in battle
};

struct Bond {
  bool IsActive = false;  // all its heroes have the rank for it
  bool IsTeamBond = false;
  ::BondInfo BondInfo;
  SuperteamInstance::Characters Characters;
};

// Finds the bonds between the heroes of a team (content/data/Bonds.json). If the synergies of two heroes
// match a bond, they are a pair of it; each pair keeps only its best bond. A bond with several pairs may
// become the team's bond, which the screens call its synergy. Battles and screens both use this class.
class BondManager {
 public:
  using Character = std::shared_ptr<CharacterInstance>;
  using Team = SuperteamInstance::Characters;  // null for an empty place

  // Two places of a team.
  struct Pair {
    Character first, second;
    std::optional<Bond> bond;
  };

  explicit BondManager(const DesignData& design) : _design(design) {}

  std::vector<Bond> GetBondsForSuperteam(const Team& team) const;  // the team's bond first, if it has one
  std::optional<Bond> GetTeamBond(const Team& team) const;
  std::vector<Pair> GetPairs(const Team& team) const;  // (0, 1), (0, 2) ... (2, 3)
  // Only those of active bonds.
  RuleList<MoveModel> GetBondMovesForCharacterInSuperteam(const Character& character, const Team& team) const;

  int32_t MinimumRank() const;
  bool HasRankForBonds(const CharacterInstance& character) const { return character.Rank() >= MinimumRank(); }

 private:
  struct BondCount {
    const BondEntry* bond;
    int32_t Count = 0;  // of pairs
    Team Characters = {};
  };

  std::vector<const BondEntry*> FindActiveBonds(const Pair& pair) const;
  bool ShareUniqueSynergy(const Pair& pair) const;
  std::vector<BondCount> CountPairs(const Team& team) const;
  std::optional<Bond> MakeBond(const BondCount& count) const;

  DesignData _design;
};
