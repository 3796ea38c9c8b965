#pragma once

#include "game/cellar/Fields.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;
class RankStars;
class Sprite;

// The level and the rank of another player's hero.
class HeroProfileInspectHub final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroProfileInspectHub>& type);
  void Setup(const CharacterInstance& hero) override;

 private:
  Ref<RankStars> stars;
  Ref<Label> Level;
  Ref<Sprite> backGround, fancyThingOnFrame;
  SpriteId heroSprite, legendSprite;
};
