#pragma once

#include "engine/base/Action.h"
#include "game/cellar/HeroStat.h"
#include "game/data/records/Currency.h"

class CharacterInstance;
class IProfile;
struct HeroStatsEntry;

// How far a hero is from the next rank, what that rank costs and gives, and how to reach it. A hero whom the
// player does not own has rank 0. Heroes are named by their prototypes, in the profile that is shown.
class HeroRankUpController {
 public:
  // --- shards
  int32_t GetMaximumShards(std::string_view characterProtoID, IProfile& profile) const;  // 0 at the last rank
  // The profile only says which shards count. Their number is always that of the player.
  int32_t GetCurrentShards(std::string_view characterProtoID, IProfile& profile) const;
  bool CanUnlockCharacter(std::string_view characterProtoID, IProfile& profile) const;
  std::vector<std::string> GetUnlockableProtos() const;  // the ids of the prototypes

  // --- what the next rank costs
  Currency GetRankCost(std::string_view characterProtoID, IProfile& profile) const;
  std::string GetCurrencySpriteName(std::string_view characterProtoID, IProfile& profile) const;

  // --- legends
  int32_t GetRankHeroLimit() const;                           // the last rank before a hero becomes a legend
  bool IsAlmostALegend(const CharacterInstance& hero) const;  // one rank below that
  bool IsJustALegend(const CharacterInstance& hero) const;    // one rank above it
  std::string GetAscendedCharacterPortrait(std::string_view characterProtoID) const;
  std::string GetAscendedCharacterModelPrefabAsset(std::string_view characterProtoID) const;
  // A text, not a text id.
  std::string GetLegendaryDescription(std::string_view characterProtoID, IProfile& profile) const;

  // --- what a rank gives, with the hero's present level and gear
  static constexpr std::array RankedStats{HeroStat::Strength, HeroStat::Agility, HeroStat::Stamina,
                                          HeroStat::Intelligence};
  float GetModifier(const CharacterInstance& hero, HeroStat stat, int32_t rank) const;  // for each level
  int32_t GetStats(const CharacterInstance& hero, HeroStat stat, int32_t rank) const;
  int32_t GetPower(const CharacterInstance& hero, int32_t rank) const;

  // These may call `failed` before they return. The event RankUpUpdated announces a new rank.
  void PerformRankUp(const std::string& characterProtoID, const Action<>& failed) const;
  void PerformCharacterUnlock(const std::string& characterProtoID, const Action<>& unlocked,
                              const Action<>& failed) const;

 private:
  void FollowTutorial(const std::string& unlocked) const;
  std::shared_ptr<const HeroStatsEntry> GetCharacterStatsEntry(std::string_view characterProtoID,
                                                               IProfile& profile) const;
};
