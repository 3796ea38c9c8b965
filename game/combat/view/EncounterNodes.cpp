#include "game/combat/view/EncounterNodes.h"

#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"

static const Json::Registered<EncounterNodes> registered;

void EncounterNodes::LinkToLayouts() {
  for (const Ref<TacticalEncounterLayout>& layout : Owner().GetAllInTree<TacticalEncounterLayout>(true)) {
    if (TryGetLayout(layout->Name())) LoggingManager::LogError("Two layouts are called " + layout->Name());
    _layouts.push_back(layout);
    for (const Ref<Camera>& preview : layout->Owner().GetAllInTree<Camera>(true))
      Object::Destroy(Ref<Component>(preview));
  }
}

Ref<TacticalEncounterLayout> EncounterNodes::TryGetLayout(std::string_view name) const {
  const auto found =
      std::ranges::find_if(_layouts, [&](const auto& layout) { return layout->Name() == name; });
  return found == _layouts.end() ? nullptr : *found;
}

void EncounterNodes::Setup(const BattleInstance* battle) {
  if (_layouts.empty()) return LoggingManager::LogWarning("This arena has no layout to fight on");
  const Ref<TacticalEncounterLayout> named = battle ? TryGetLayout(battle->Room) : nullptr;
  ChooseLayout(named ? named : _layouts.at(Random::Range(0, Count())));
}

// The chosen one is enabled last, because it may share props with another one.
void EncounterNodes::ChooseLayout(const Ref<TacticalEncounterLayout>& layout) {
  for (const Ref<TacticalEncounterLayout>& other : _layouts) {
    if (other != layout) other->SetIsEnabled(false);
  }
  layout->SetIsEnabled(true);
  _selectedLayout = layout;
}

std::string EncounterNodes::ToString() const {
  return "[EncounterNodes: SelectedLayout=" + (_selectedLayout ? _selectedLayout->ToString() : "") +
         ", Count=" + std::to_string(Count()) + "]";
}
