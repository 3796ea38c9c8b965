#include "game/data/tables/HeroLevelCostData.h"

void PlayerLevel::Describe(Type<PlayerLevel>& type) {
  JSON_FIELDS(PlayerLevel, MaxHeroLevel, PvEEnergySoft, PvEEnergyHard, PvPEnergySoft, PvPEnergyHard,
              PlayerTotalXP, PlayerXPtoLevel);
}

void HeroLevel::Describe(Type<HeroLevel>& type) {
  JSON_FIELDS(HeroLevel, HeroTotalXP, HeroXPtoLevel);
}

void LevelCosts::Describe(Type<LevelCosts>& type) {
  JSON_FIELDS(LevelCosts, PlayerLevel, HeroLevel);
}
