#pragma once

#include "game/ui/kit/cards/HeroPickerItemController.h"

class Grid;
class Panel;

// The grid of the library's cards: who can be unlocked, then who belongs to the company, then who is nearest
// to joining it. The first rows are there at once, the others grow below them, so that the screen opens as
// quickly for many heroes as for few.
class GenericHeroSelectorController final : public Component {
 public:
  using Card = HeroPickerItemController;
  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;
  using OnClick = Action<const Card::HeroPickerOnClickData&>;
  using OnReady = Action<const std::vector<Ref<Card>>&>;
  static void Describe(Type<GenericHeroSelectorController>& type);

  // Who can be unlocked first, then the stronger, then by name.
  static void SortByPower(Heroes& heroes);
  // Who has the greater part of the shards first, then who needs more of them.
  static void SortByShardCount(Heroes& heroes);

  // In place of what it held. The first item, which may be null, keeps its place before all cards. onReady
  // gets them once all are there, unless the list is set up again before.
  void Setup(Heroes characters, Heroes ownedChars, OnClick onClickAction,
             const Ref<Object>& optionalFirstItem, OnReady onReady = {});

  void OnFrame() override;  // the screen may change its shape

 private:
  int32_t Columns() const;
  void Arrange(bool fromTheTop);
  void Clear(const Ref<Object>& firstItem);
  void AddCard(const CharacterInstance& hero);
  Routine Fill(Heroes heroes, OnReady onReady);

  std::string heroPickerPrefabName = "Prefabs/UI/HeroPickerItem";
  Ref<Grid> heroPickerParent;
  Ref<Panel> containingPanel;
  bool showMaxLevel = true;

  OnClick _onClickAction;
  std::vector<Ref<Card>> _createdElements;
  RoutineHandle _filling;
};
