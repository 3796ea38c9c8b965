#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Listening.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;
class Sprite;
class XpItemGrid;

// A panel that slides in, with all experience items that are not in the cart.
class LevelUpPanelVH final : public HeroProfilePart {
 public:
  static void Describe(Type<LevelUpPanelVH>& type);

  void Setup(const CharacterInstance& hero) override;

  bool IsOpen() const { return _isOpen; }
  void OnCloseButton() { SetScreenState(false); }
  void AutoSelect();
  void OnXpItemClick(const std::string& item);

 private:
  using DamageType = BattleWords::DamageType;

  void OnLevelUpButton();
  void SetScreenState(bool open);
  void RebuildXPDisplay();
  void OfferAutoSelect(bool clears);
  void AskWhetherToWaste(const char* question, Action<> takeAllTheSame);
  void SortFor(DamageType type);
  void SortForController() { SortFor(DamageType::DamageTypeA); }
  void SortForBruser() { SortFor(DamageType::DamageTypeB); }
  void SortForStriker() { SortFor(DamageType::DamageTypeC); }
  void PointAtFirstPage();

  Ref<XpItemGrid> items;
  Ref<Label> characterName, characterSubname, autoSelectLabel, noXPLabel;
  Ref<Sprite> classSprite, classDisc;
  Ref<Object> autoSelectButton;
  Vec3 OpenPosition{-414, -141, 0}, ClosePosition{500, -141, 0};

  std::string _characterProtoId;
  bool _isOpen = false, _clearAutoSelect = false;
  Listening _heard;
};
