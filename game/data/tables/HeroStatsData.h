#pragma once

#include "game/cellar/HeroStat.h"
#include "game/data/tables/IStaticData.h"

class CurrencyPrototype;

// A hero at one rank: what the next rank costs, and its stats at level 0 (Base) and per level (Mod).
struct HeroStatsEntry {
  ItemId RankUpItem;
  AtLeast<0> RankUpItemQty;
  Id<CurrencyPrototype> RankUpCurrency;
  AtLeast<0> RankUpCost;
  std::string ResultingChar;
  int32_t ResultingRank = 0;
  AtLeast<1> MinLevel;
  AtLeast<1> MaxLevel;

  AtLeast<1, float> StrBase;
  float StrMod = 0;
  AtLeast<1, float> AgiBase;
  float AgiMod = 0;
  AtLeast<1, float> StaBase;
  float StaMod = 0;
  AtLeast<1, float> IntBase;
  float IntMod = 0;
  AtLeast<1, float> HpMod;  // health for each point of stamina
  float AtkModBase = 0, AtkModMod = 0;
  float SpcModBase = 0, SpcModMod = 0;
  float DRModBase = 0, DRModMod = 0;
  float ResModBase = 0, ResModMod = 0;
  float HitChanceModBase = 0, HitChanceModMod = 0;
  float HealModBase = 0, HealModMod = 0;
  Within<0, 100, float> CritChanceBase;
  float CritChanceMod = 0;
  float CritDmgBase = 0, CritDmgMod = 0;
  Within<0, 100, float> EvasionBase;
  float EvasionMod = 0;
  AtLeast<1, float> SpeedBase;
  float SpeedMod = 0;
  float ShieldBase = 0, ShieldMod = 0;
  float AffinityPwrBase = 0, AffinityPwrMod = 0;
  float AffinityResBase = 0, AffinityResMod = 0;

  // Prestige increases the four attributes and health, but no other stats.
  float GetBaseStat(HeroStat stat, int32_t level, float prestigeMultiplier) const;

  static void Describe(Type<HeroStatsEntry>& type);
};

using HeroStatsRankData = std::vector<HeroStatsEntry>;  // from rank 0 up

// The stats of every hero, by rank. Asking for an unknown hero or rank is a mistake in the code, so that
// throws.
class HeroStatsData : public StaticTable<Json::OrderedMap<HeroStatsRankData>> {
 public:
  bool HasDataForHeroProtoID(std::string_view protoId) const { return Rows().contains(protoId); }
  std::shared_ptr<const HeroStatsRankData> GetHeroStatsRankData(std::string_view protoId) const;
  std::shared_ptr<const HeroStatsEntry> GetHeroStats(std::string_view protoId, int32_t rank) const;
  int32_t GetMaxRank(std::string_view protoId) const;
  std::vector<std::string> MemberNames() const { return KeysOf(Rows()); }

  // --- used only by tests so far
  int32_t GetMaxLevelForRank(std::string_view protoId, int32_t rank) const;
  int32_t GetMinLevelForRank(std::string_view protoId, int32_t rank) const;
  // The heroes that need this shard to rank up.
  std::vector<std::string> GetCharacterProtoIdsFromShardProtoId(std::string_view shardProtoId) const;
};
