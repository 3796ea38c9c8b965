#pragma once

#include "game/profile/CharacterInstance.h"
#include "game/profile/SuperteamInstance.h"

struct BondEntry;

struct BondInfo {
  std::string BondId;
  std::shared_ptr<const MoveModel> Move;  // that each of its heroes has in battle
};

struct Bond {
  bool IsActive = false;  // all its heroes have the rank for it
  bool IsTeamBond = false;
  ::BondInfo BondInfo;
  SuperteamInstance::Characters Characters;
};

// Works out what joins the heroes of a team (content/data/Bonds.json). Two whose synergies are those of a
// bond are a pair of it, and keep their best bond; one that joins several pairs may become the team's, which
// the screens call its synergy. The battle asks the same questions as the screens.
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
  // Of the bonds that are active.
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
