#pragma once

#include "engine/objects/References.h"
#include "game/cellar/Fields.h"

class CharacterInstance;
class Sprite;

// A hero's rank in stars: up to five for a hero, and one more of another kind for each rank of a legend.
class RankStars final : public Component {
 public:
  static void Describe(Type<RankStars>& type);

  void Show(const CharacterInstance& hero);  // only a legend has a legend's stars
  void Show(int32_t rank, int32_t maxRank);  // they appear once all stars of a hero are full
  Ref<Sprite> StarOf(int32_t rank) const;    // the star for this rank; null if the row is too short

 private:
  std::vector<Ref<Sprite>> stars, legendaryStars;
  SpriteId emptySprite, fullSprite, legendarySprite;
};
