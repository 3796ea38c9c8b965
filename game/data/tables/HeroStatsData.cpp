#include "game/data/tables/HeroStatsData.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/RuleEnums.h"

void HeroStatsEntry::Describe(Type<HeroStatsEntry>& type) {
  JSON_FIELDS(HeroStatsEntry, RankUpItem, RankUpItemQty, RankUpCurrency, RankUpCost, ResultingChar,
              ResultingRank, MinLevel, MaxLevel);
  JSON_FIELDS(HeroStatsEntry, StrBase, StrMod, AgiBase, AgiMod, StaBase, StaMod, IntBase, IntMod, HpMod,
              AtkModBase, AtkModMod, SpcModBase, SpcModMod, DRModBase, DRModMod, ResModBase, ResModMod,
              HitChanceModBase, HitChanceModMod, HealModBase, HealModMod, CritChanceBase, CritChanceMod,
              CritDmgBase, CritDmgMod, EvasionBase, EvasionMod, SpeedBase, SpeedMod, ShieldBase, ShieldMod,
              AffinityPwrBase, AffinityPwrMod, AffinityResBase, AffinityResMod);
}

float HeroStatsEntry::GetBaseStat(HeroStat stat, int32_t level, float prestigeMultiplier) const {
  const auto at = [level](float base, float perLevel) { return static_cast<float>(level) * perLevel + base; };
  switch (stat) {
    case HeroStat::None:
      return 0;
    case HeroStat::Strength:
      return at(StrBase, StrMod) * prestigeMultiplier;
    case HeroStat::Agility:
      return at(AgiBase, AgiMod) * prestigeMultiplier;
    case HeroStat::Stamina:
      return at(StaBase, StaMod) * prestigeMultiplier;
    case HeroStat::Intelligence:
      return at(IntBase, IntMod) * prestigeMultiplier;
    case HeroStat::HP:
      return HpMod * (at(StaBase, StaMod) * prestigeMultiplier);
    case HeroStat::AtkMod:
      return at(AtkModBase, AtkModMod);
    case HeroStat::SpcMod:
      return at(SpcModBase, SpcModMod);
    case HeroStat::DRMod:
      return at(DRModBase, DRModMod);
    case HeroStat::HealMod:
      return at(HealModBase, HealModMod);
    case HeroStat::HitChanceMod:
      return at(HitChanceModBase, HitChanceModMod);
    case HeroStat::Resistance:
      return at(ResModBase, ResModMod);
    case HeroStat::CriticalChance:
      return at(CritChanceBase, CritChanceMod);
    case HeroStat::CriticalDamage:
      return at(CritDmgBase, CritDmgMod);
    case HeroStat::Evasion:
      return at(EvasionBase, EvasionMod);
    case HeroStat::Speed:
      return at(SpeedBase, SpeedMod);
    case HeroStat::AffinityPower:
      return at(AffinityPwrBase, AffinityPwrMod);
    case HeroStat::AffinityDefense:
      return at(AffinityResBase, AffinityResMod);
    case HeroStat::ShieldHP:
      return at(ShieldBase, ShieldMod);
    default:
      break;
  }
  LoggingManager::LogError("Invalid lookup stat " + NameOrNumber(stat));
  return 0;
}

std::shared_ptr<const HeroStatsRankData> HeroStatsData::GetHeroStatsRankData(std::string_view protoId) const {
  const auto ranks = Rows().find(protoId);
  if (ranks == Rows().end()) throw std::out_of_range("There are no stats for " + std::string(protoId));
  return Share(ranks->second);
}

std::shared_ptr<const HeroStatsEntry> HeroStatsData::GetHeroStats(std::string_view protoId,
                                                                  int32_t rank) const {
  std::shared_ptr<const HeroStatsEntry> entry = ShareAt(*GetHeroStatsRankData(protoId), rank);
  if (entry) return entry;
  throw std::out_of_range("There are no stats for " + std::string(protoId) + " at rank " +
                          std::to_string(rank));
}

int32_t HeroStatsData::GetMaxRank(std::string_view protoId) const {
  return std::max<int32_t>(std::ssize(*GetHeroStatsRankData(protoId)) - 1, 0);
}

int32_t HeroStatsData::GetMaxLevelForRank(std::string_view protoId, int32_t rank) const {
  return GetHeroStats(protoId, rank)->MaxLevel;
}

int32_t HeroStatsData::GetMinLevelForRank(std::string_view protoId, int32_t rank) const {
  return GetHeroStats(protoId, rank)->MinLevel;
}

std::vector<std::string> HeroStatsData::GetCharacterProtoIdsFromShardProtoId(
    std::string_view shardProtoId) const {
  std::vector<std::string> heroes;
  for (const auto& [hero, ranks] : Rows()) {
    // The last rank cannot be raised, whatever its row contains.
    const auto last = ranks.empty() ? ranks.end() : std::prev(ranks.end());
    if (std::find_if(ranks.begin(), last,
                     [&](const HeroStatsEntry& rank) { return rank.RankUpItem == shardProtoId; }) != last) {
      heroes.push_back(hero);
    }
  }
  return heroes;
}
