#include "game/render/SeenOnce.h"

#include "engine/objects/Layers.h"
#include "engine/objects/World.h"

static const Json::Registered<SeenOnce> registered;

void SeenOnce::OnCreated() {
  static int32_t count = 0;
  _number = ++count;
  Sort(Hero());
}

void SeenOnce::OnDestroyed() {
  _isGone = true;
  Sort(Hero());
}

void SeenOnce::Sort(std::string_view hero) {
  std::vector<Ref<SeenOnce>> all = World::FindAll<SeenOnce>();
  std::erase_if(all, [hero](const auto& figure) { return figure->_isGone || figure->Hero() != hero; });
  if (all.empty()) return;
  const auto rank = [](const Ref<SeenOnce>& figure) {
    return std::pair(figure->IsOnScreen(), figure->_number);
  };
  const Ref<SeenOnce> first = std::ranges::max(all, {}, rank);
  // On the screen, all are shown: one that is leaving may still be there when the next scene shows the hero.
  for (const Ref<SeenOnce>& figure : all) figure->SetSeen(figure == first || figure->IsOnScreen());
}

// The name without the look: "pell" for both "pell(Clone)" and "pell_legend(Clone)".
std::string_view SeenOnce::Hero() const {
  const std::string_view name = Owner().Name();
  return name.substr(0, name.find_first_of("(_"));
}

bool SeenOnce::IsOnScreen() const {
  return Owner().Layer() == Layers::UI;
}

void SeenOnce::SetSeen(bool seen) {
  if (seen) {
    for (const Ref<Renderer>& renderer : std::exchange(_hidden, {})) {
      if (renderer) renderer->SetEnabled(true);
    }
    return;
  }
  for (const Ref<Renderer>& renderer : Owner().GetAllInTree<Renderer>()) {
    if (!renderer->Enabled()) continue;
    renderer->SetEnabled(false);
    _hidden.push_back(renderer);
  }
}
