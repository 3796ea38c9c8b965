#include "game/heroes/levels/UIHeroXpShoppingCart.h"

#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/levels/XpItemGrid.h"

static const Json::Registered<UIHeroXpShoppingCart> registered;

void UIHeroXpShoppingCart::Describe(Type<UIHeroXpShoppingCart>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(UIHeroXpShoppingCart, items, Text);
}

void UIHeroXpShoppingCart::Setup(const CharacterInstance&) {
  EventManager& events = App().GetEventManager();
  const auto toggle = [this](bool open) {
    Owner().SetActive(open);
    UpdateShoppingCart();
  };
  _heard.On(events, HeroEvents::LevelUpToggle, {this, toggle});
  _heard.OnAny(
      events,
      {HeroEvents::LevelUpApplyXP.name, HeroEvents::GeneralUpdate.name, HeroEvents::UpdateShoppingCart.name},
      {this, &UIHeroXpShoppingCart::UpdateShoppingCart});
  items->onTapped = {this, [](const std::string& item) {
                       App().GetHeroLevelUpController().UpdateXpItemShoppingCartCount(item, 0);
                     }};
  Owner().SetActive(false);
}

void UIHeroXpShoppingCart::UpdateShoppingCart() {
  if (!Owner().Active()) return;
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  Json::OrderedMap<int32_t> counts;
  for (const auto& [id, line] : cart.InventoryXpItem()) counts[id] = line.ShoppingCartCount;
  items->Show(counts);
  for (const auto& [id, line] : cart.InventoryXpItem()) items->Mark(id, line.IsSelected);
  Text->SetText(T(cart.IsShoppingCartEmpty() ? "tf_xp_empty" : "tf_tap_deselect"));
}
