#include "game/combat/view/LayoutMonitor.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "game/cellar/BattleWords.h"
#include "game/combat/view/TacticalEncounterLayout.h"

static const Json::Registered<LayoutMonitor> registered;

void LayoutMonitor::Describe(Type<LayoutMonitor>& type) {
  type.Base<Component>();
  JSON_FIELDS(LayoutMonitor, attackers, defenders);
}

void LayoutMonitor::OnFirstFrame() {
  if (!Camera::Main()) Object::Create("Camera")->Add<Camera>();
  _layout = World::FindFirst<TacticalEncounterLayout>();
}

void LayoutMonitor::OnFrame() {
  if (!_layout) return;
  Place(attackers, BattleWords::AttackerFactionID);
  Place(defenders, BattleWords::DefenderFactionID);
}

void LayoutMonitor::Place(const std::vector<Ref<Object>>& figures, int32_t team) const {
  for (int32_t i = 0; i < std::ssize(figures); ++i) {
    const int32_t node = _layout->GetNodeIndexByTeamAndIndex(team, i);
    if (node < 0 || !figures[i]) continue;
    figures[i]->SetPosition(_layout->GetNodePosition(node));
    figures[i]->SetRotation(LookRotation(_layout->GetTeamFacing(team)));
  }
}
