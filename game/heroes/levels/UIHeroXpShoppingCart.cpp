#include "game/heroes/levels/UIHeroXpShoppingCart.h"

#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/levels/XpItemGrid.h"

static const Json::Registered<UIHeroXpShoppingCart> registered;

namespace {

constexpr std::string_view heard[] = {HeroEvents::LevelUpToggle.name, HeroEvents::LevelUpApplyXP.name,
                                      HeroEvents::GeneralUpdate.name, HeroEvents::UpdateShoppingCart.name};

}  // namespace

void UIHeroXpShoppingCart::Describe(Type<UIHeroXpShoppingCart>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(UIHeroXpShoppingCart, items, Text);
}

void UIHeroXpShoppingCart::Setup(const CharacterInstance&) {
  for (const std::string_view event : heard) App().GetEventManager().AddListener(this, event);
  items->onTapped = {this, [](const std::string& item) {
                       App().GetHeroLevelUpController().UpdateXpItemShoppingCartCount(item, 0);
                     }};
  Owner().SetActive(false);
}

void UIHeroXpShoppingCart::Teardown() {
  for (const std::string_view event : heard) App().GetEventManager().DetachListener(this, event);
}

bool UIHeroXpShoppingCart::HandleEvent(const IEvent& event) {
  if (const bool* open = event.Read(HeroEvents::LevelUpToggle)) Owner().SetActive(*open);
  if (Owner().Active()) UpdateShoppingCart();
  return false;
}

void UIHeroXpShoppingCart::UpdateShoppingCart() {
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  Json::OrderedMap<int32_t> counts;
  for (const auto& [id, line] : cart.InventoryXpItem()) counts[id] = line.ShoppingCartCount;
  items->Show(counts);
  for (const auto& [id, line] : cart.InventoryXpItem()) items->Mark(id, line.IsSelected);
  Text->SetText(T(cart.IsShoppingCartEmpty() ? "tf_xp_empty" : "tf_tap_deselect"));
}
