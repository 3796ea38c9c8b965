#pragma once

#include "engine/toolkit/Label.h"
#include "game/cellar/BattleWords.h"
#include "game/ui/kit/floating/FloatersUIController.h"

class CharacterInstance;
class Sprite;

// The touch area of a name card. It tells taps from long touches.
class SuperteamDragDropSource final : public Component {
 public:
  static void Describe(Type<SuperteamDragDropSource>& type) { type.Base<Component>(); }

  void Setup(const std::string& characterID, Action<const std::string&> onTap,
             Action<const std::string&> onTapAndHold);

 private:
  Action<const std::string&> _onTap, _onTapAndHold;
};

// Floats above a place in the team's room, with the name of the hero there. Heroes can be dropped on it.
class SuperteamHeroNameController final : public Component {
 public:
  static void Describe(Type<SuperteamHeroNameController>& type);

  const std::string& CharacterID() const { return _characterID; }  // "" for an empty place
  const Ref<Widget>& DragTarget() const { return dragTarget; }

  // Without an id, the place is empty and does not react.
  void SetCharacter(const std::string& characterID, int32_t slot, Action<const std::string&> onClicked,
                    Action<const std::string&> onTapAndHold);
  void ShowDividerTo(const Ref<SuperteamHeroNameController>& next);  // null: shows none
  void CleanUpFloaters();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void ShowHero(const CharacterInstance& hero);
  void AnchorOver(int32_t slot);

  Ref<Label> heroNameLabel;
  Ref<Sprite> damageTypeSprite, Shadow;
  Color emptyColor, filledColor;
  Ref<Object> divider;
  Ref<Widget> dragTarget, emptyStatsContainer, filledStatsContainer;
  Ref<Label> statsScoreLabel, statsStrengthLabel, statsAgilityLabel, statsStaminaLabel;
  float DragHeight = 1.15f;

  std::string _characterID;
  int32_t _floaterId = FloatersUIController::noHandle;
  Ref<FloatersUIController> _floatersUI;
  Ref<Object> _floaterPoint;
  Ref<SuperteamHeroNameController> _next;  // beyond the divider
};
