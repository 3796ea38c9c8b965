#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/library/GenericHeroSelectorController.h"
#include "game/ui/framework/UIElement.h"

class DamageTypeFilter;
class IProfile;
class TextInput;

// The library: all heroes whom the player has or can get, with a search and a filter. A tap on a card opens
// that hero's page. For another player, it shows only the heroes whom that player has.
class HeroLibraryHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "zozerev.yearbook";
  static void Describe(Type<HeroLibraryHub>& type);

  static void Show(std::shared_ptr<IProfile> profile = nullptr);  // null for the player's own heroes

  void OnSearch();
  void OnStore();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override;

 private:
  using Card = HeroPickerItemController;

  void ShowTopBar();
  void OnFilterChanged();
  void SetupWithAllOwnableCharacters();
  void OnClick(const Card::HeroPickerOnClickData& data);

  Ref<GenericHeroSelectorController> selector;
  Ref<DamageTypeFilter> filter;
  Ref<TextInput> SearchInputText;
  Ref<Label> NotFoundText;
  Ref<Object> storeUpsell;
  float tweenInTime = 0.1f;

  Listening _heard;
  bool _allowClicks = true;
};
