#pragma once

#include "engine/base/Query.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

class DamageTypeFilter;
class Grid;
class ScrollView;

// A row of cards for picking heroes, with a filter (Prefabs/Pieces/HeroTray). A screen adds all heroes that
// may ever be offered, and refreshes the list whenever one is picked or returned.
class HeroList final : public Component {
 public:
  using Card = HeroPickerItemController;
  static void Describe(Type<HeroList>& type);

  // Stronger heroes come first. Equally strong ones are sorted by name.
  static bool ComesBefore(const CharacterInstance& one, const CharacterInstance& other);

  Query<bool(const Card&)> isTaken;

  void Clear();
  Ref<Card> Add(const CharacterInstance& hero);
  void Refresh();

  std::vector<Ref<Card>> ShownCards() const;
  bool CanScroll() const;
  bool IsScrolling() const;  // a finger is moving it

  void OnCreated() override;

 private:
  void OnFilterChanged();

  Ref<ScrollView> scrollView;
  Ref<Grid> heroScrollGrid;
  Ref<DamageTypeFilter> filter;
  Ref<Label> noCharactersLabel;
  bool _startsOver = false;  // the next refresh scrolls to the first card
};
