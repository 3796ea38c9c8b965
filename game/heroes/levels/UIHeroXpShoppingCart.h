#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;
class XpItemGrid;

// What lies in the cart while a hero is learning. A tap puts all of a kind back.
class UIHeroXpShoppingCart final : public HeroProfilePart {
 public:
  static void Describe(Type<UIHeroXpShoppingCart>& type);

  void Setup(const CharacterInstance& hero) override;

 private:
  void UpdateShoppingCart();

  Ref<XpItemGrid> items;
  Ref<Label> Text;
  Listening _heard;
};
