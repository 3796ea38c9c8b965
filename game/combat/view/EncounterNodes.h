#pragma once

#include "game/combat/view/TacticalEncounterLayout.h"

class BattleInstance;

// The parent of an arena's layouts. It chooses the one on which a battle is fought.
class EncounterNodes final : public Component {
 public:
  using Layouts = std::vector<Ref<TacticalEncounterLayout>>;
  static void Describe(Type<EncounterNodes>& type) { type.Base<Component>(); }

  // Chooses the layout named like the battle's room, or else a random one. Without layouts, chooses none.
  void Setup(const BattleInstance* battle);
  void ChooseLayout(const Ref<TacticalEncounterLayout>& layout);
  void Teardown() { _layouts.clear(); }

  Ref<TacticalEncounterLayout> SelectedLayout() const { return _selectedLayout; }
  const Layouts& GetAllLayouts() const { return _layouts; }
  int32_t Count() const { return static_cast<int32_t>(_layouts.size()); }
  Ref<TacticalEncounterLayout> TryGetLayout(std::string_view name) const;
  std::string ToString() const;

  void OnCreated() override { LinkToLayouts(); }

 private:
  void LinkToLayouts();

  Layouts _layouts;
  Ref<TacticalEncounterLayout> _selectedLayout;
};
