#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;
class XpItemGrid;

// Shows the experience items in the cart. A tap takes all items of a kind out again.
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
