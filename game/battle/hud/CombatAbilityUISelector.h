#pragma once

#include "game/battle/hud/CombatAbilityUISelectorStateWrapper.h"
#include "game/ui/framework/ScreenOf.h"

class CombatAbilityUIElement;
class Grid;
class Label;
class SmartUITexture;
class Widget;

// The bar at the bottom of a battle. In a hero's turn it shows the hero, the moves, and what the chosen move
// can be aimed at. In an enemy's turn it shows the enemy's name.
class CombatAbilityUISelector final : public ScreenOf<std::shared_ptr<CombatAbilityUISelectorStateWrapper>> {
 public:
  static void Describe(Type<CombatAbilityUISelector>& type);

  using UIElement::OnExit;
  void OnEnter(const std::shared_ptr<CombatAbilityUISelectorStateWrapper>& param) override;
  void OnExit(int32_t direction) override;

 private:
  const CombatAbilityUISelectorStateWrapper::PersistentState& State() const { return _wrapper->State; }
  void HandleEvent(const IEvent& event);

  void SetupAbilities();
  void AddButton(const AbilityElementData& ability);
  void ShowHero(const CombatantInstance& hero);
  void SetActiveAbility();
  void SetCombatantDetails();
  void SetAbilityPanelVisibility(bool force);

  void OnSelectAbility(size_t index);
  void OnTapAndHoldAbility(size_t index);
  void HidePopup();

  Ref<Object> abilityFramePrefab;
  Ref<Widget> abilityHostFrame, abilityPanel, popupBackground;
  Ref<Grid> grid;
  Ref<SmartUITexture> heroPortrait;
  Ref<Label> heroName, moveName, moveAim, enemyName, enemySubname, popupTitle, popupLabel, popupCooldown;

  std::shared_ptr<CombatAbilityUISelectorStateWrapper> _wrapper;
  std::vector<Ref<CombatAbilityUIElement>> _abilityElements;  // one for each of the state's abilities
  bool _abilityShouldBeVisible = true;
};
