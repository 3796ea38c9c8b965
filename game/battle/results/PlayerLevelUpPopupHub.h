#pragma once

#include "game/cellar/Fields.h"
#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class PlayerLevelUpCard;
class ScrollView;
class Widget;

// Celebrates the player's new level, with a card for each thing that it brings. It is shown only once: a
// screen that covers it replaces it.
class PlayerLevelUpPopupHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "playerLevelUpPopup";
  static void Describe(Type<PlayerLevelUpPopupHub>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  Routine PlayAnimations();
  Routine ShowLevel();
  Routine ShowCards();
  void SetupCards();

  AssetId levelUpAnimationVfx, levelUpBackgroundVfx;
  Ref<Label> levelUpText, levelUpNumber, continueText;
  Ref<Widget> cardBG, scrimm, textVFXCenter;
  Ref<Object> medal, cardTemplate;
  Ref<Grid> cardGrid;
  Ref<ScrollView> scrollView;

  std::vector<Ref<PlayerLevelUpCard>> _cardList;
  bool _isLeaving = false;
};
