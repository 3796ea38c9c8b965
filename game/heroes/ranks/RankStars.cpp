#include "game/heroes/ranks/RankStars.h"

#include "engine/toolkit/Sprite.h"
#include "game/profile/CharacterInstance.h"

static const Json::Registered<RankStars> registered;

void RankStars::Describe(Type<RankStars>& type) {
  type.Base<Component>();
  JSON_FIELDS(RankStars, stars, legendaryStars, emptySprite, fullSprite, legendarySprite);
}

void RankStars::Show(const CharacterInstance& hero) {
  Show(hero.Rank(), hero.IsAscended() ? hero.GetMaxRank() : hero.Rank());
}

void RankStars::Show(int32_t rank, int32_t maxRank) {
  const int32_t heroic = std::ssize(stars);
  for (int32_t i = 0; i < heroic; ++i) stars[i]->SetSpriteName(i < rank ? fullSprite : emptySprite);
  for (int32_t i = 0; i < std::ssize(legendaryStars); ++i) {
    legendaryStars[i]->Owner().SetActive(rank >= heroic && heroic + i < maxRank);
    legendaryStars[i]->SetSpriteName(heroic + i < rank ? legendarySprite : emptySprite);
  }
}

Ref<Sprite> RankStars::StarOf(int32_t rank) const {
  const int32_t heroic = std::ssize(stars);
  if (rank < 1 || rank > heroic + std::ssize(legendaryStars)) return nullptr;
  return rank > heroic ? legendaryStars[rank - heroic - 1] : stars[rank - 1];
}
