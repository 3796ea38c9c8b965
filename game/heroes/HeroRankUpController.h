#pragma once

#include "engine/base/Action.h"
#include "game/cellar/HeroStat.h"
#include "game/data/records/Currency.h"

class CharacterInstance;
class IProfile;
struct HeroStatsEntry;

// How far a hero is from the next rank, what that takes and brings, and the way there. One who is not owned
// stands at rank 0. Heroes go by their prototypes, in the profile that is looked at.
class HeroRankUpController {
 public:
  // --- shards
  int32_t GetMaximumShards(std::string_view characterProtoID, IProfile& profile) const;  // 0 at the last rank
  // The profile says which shards count; how many there are is always the player's own.
  int32_t GetCurrentShards(std::string_view characterProtoID, IProfile& profile) const;
  bool CanUnlockCharacter(std::string_view characterProtoID, IProfile& profile) const;
  std::vector<std::string> GetUnlockableProtos() const;  // their ids

  // --- what the next rank costs
  Currency GetRankCost(std::string_view characterProtoID, IProfile& profile) const;
  std::string GetCurrencySpriteName(std::string_view characterProtoID, IProfile& profile) const;

  // --- legends
  int32_t GetRankHeroLimit() const;                           // the last rank of a mere hero
  bool IsAlmostALegend(const CharacterInstance& hero) const;  // one rank below that
  bool IsJustALegend(const CharacterInstance& hero) const;    // one rank above it
  std::string GetAscendedCharacterPortrait(std::string_view characterProtoID) const;
  std::string GetAscendedCharacterModelPrefabAsset(std::string_view characterProtoID) const;
  std::string GetLegendaryDescription(std::string_view characterProtoID,
                                      IProfile& profile) const;  // ready to show

  // --- what a rank is worth, with the hero's present level and gear
  static constexpr std::array RankedStats{HeroStat::Strength, HeroStat::Agility, HeroStat::Stamina,
                                          HeroStat::Intelligence};
  float GetModifier(const CharacterInstance& hero, HeroStat stat, int32_t rank) const;  // for each level
  int32_t GetStats(const CharacterInstance& hero, HeroStat stat, int32_t rank) const;
  int32_t GetPower(const CharacterInstance& hero, int32_t rank) const;

  // Both say at once, too, that it cannot be done. "RankUpUpdated" tells everybody of a new rank.
  void PerformRankUp(const std::string& characterProtoID, const Action<>& failed) const;
  void PerformCharacterUnlock(const std::string& characterProtoID, const Action<>& unlocked,
                              const Action<>& failed) const;

 private:
  void FollowTutorial(const std::string& unlocked) const;
  std::shared_ptr<const HeroStatsEntry> GetCharacterStatsEntry(std::string_view characterProtoID,
                                                               IProfile& profile) const;
};
