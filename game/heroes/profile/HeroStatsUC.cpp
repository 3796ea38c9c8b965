#include "game/heroes/profile/HeroStatsUC.h"

#include "game/combat/sim/CombatUtils.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/StatPrototype.h"
#include "game/profile/CharacterInstance.h"

static const Managed<HeroStatsUC> managed({.madeAnew = true});

HeroStatsUC& OstrelApp::GetHeroStatsController() const {
  return managed.Of(*this);
}

namespace {

float AsShown(const StatPrototype& stat, float value) {
  if (stat.HeroStat == HeroStat::CriticalDamage) value *= 100;
  return stat.IsInteger ? static_cast<float>(RoundToInt(value)) : value;
}

// Health is calculated from stamina, so the base health already includes what the gear adds to stamina.
float GearInBase(HeroStat stat, const CharacterInstance& hero) {
  const auto row = hero.StatsRow(hero.Rank());
  if (stat != HeroStat::HP || !App().GetGlobalConfig().enableHPFix || !row) return 0;
  return hero.GetGearStat(HeroStat::Stamina) * row->HpMod;
}

}  // namespace

std::vector<HeroStatsUC::Stat> HeroStatsUC::GetStatPrototypes() const {
  std::vector<Stat> stats;
  for (const HeroStat stat :
       {HeroStat::Strength, HeroStat::Agility, HeroStat::Stamina, HeroStat::Intelligence, HeroStat::HP,
        HeroStat::Speed, HeroStat::CriticalChance, HeroStat::CriticalDamage}) {
    if (const Stat record = CombatUtils::GetPrototypeFromHeroStat(App().GetProtoDB(), stat))
      stats.push_back(record);
  }
  return stats;
}

float HeroStatsUC::GetBaseStatValue(const StatPrototype& stat, const CharacterInstance& hero) const {
  return AsShown(stat, hero.GetBaseStat(stat.HeroStat) - GearInBase(stat.HeroStat, hero));
}

float HeroStatsUC::GetGearStatValue(const StatPrototype& stat, const CharacterInstance& hero) const {
  return AsShown(stat, hero.GetStat(stat.HeroStat)) - GetBaseStatValue(stat, hero);
}

float HeroStatsUC::GetBaseStatValueForLevel(const StatPrototype& stat, const CharacterInstance& hero,
                                            int32_t level) const {
  const float base = hero.GetBaseStat(stat.HeroStat, hero.Rank(), level, hero.PrestigeMultiplier());
  return AsShown(stat, base - GearInBase(stat.HeroStat, hero));
}

bool HeroStatsUC::IsPercent(const StatPrototype& stat) {
  return stat.HeroStat == HeroStat::CriticalChance || stat.HeroStat == HeroStat::CriticalDamage;
}
