#pragma once

#include "game/cellar/Event.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;
class XpItemGrid;

// What lies in the cart while a hero is learning. A tap puts all of a kind back.
class UIHeroXpShoppingCart final : public HeroProfilePart, public IEventListener {
 public:
  static void Describe(Type<UIHeroXpShoppingCart>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;
  bool HandleEvent(const IEvent& event) override;

 private:
  void UpdateShoppingCart();

  Ref<XpItemGrid> items;
  Ref<Label> Text;
};
