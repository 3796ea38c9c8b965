#pragma once

#include "game/ui/kit/cards/HeroPickerItemController.h"

class Grid;
class Panel;

// The grid of cards in the library. Heroes who can be unlocked come first, then those whom the player has,
// then the others, the nearest to being unlocked first. Only the first rows are made at once, and the rest
// follows in later frames, so that the screen opens quickly with any number of heroes.
class GenericHeroSelectorController final : public Component {
 public:
  using Card = HeroPickerItemController;
  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;
  using OnClick = Action<const Card::HeroPickerOnClickData&>;
  using OnReady = Action<const std::vector<Ref<Card>>&>;
  static void Describe(Type<GenericHeroSelectorController>& type);

  // Heroes who can be unlocked come first, then the stronger ones. Equal ones are sorted by name.
  static void SortByPower(Heroes& heroes);
  // Heroes with the larger part of their shards come first, then those who need more shards.
  static void SortByShardCount(Heroes& heroes);

  // Replaces the contents. The first item, which may be null, stays in front of all cards. onReady gets the
  // cards once all are there, unless the list is set up again before that.
  void Setup(Heroes characters, Heroes ownedChars, OnClick onClickAction,
             const Ref<Object>& optionalFirstItem, OnReady onReady = {});

  void OnFrame() override;  // the shape of the screen may change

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
