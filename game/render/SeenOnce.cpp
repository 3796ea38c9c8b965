#include "game/render/SeenOnce.h"

#include "engine/drawing/Animator.h"
#include "engine/objects/Layers.h"
#include "engine/objects/World.h"

namespace {

const Json::Registered<SeenOnce> registered;

std::string HeroOf(const Object& figure) {
  return figure.Name().substr(0, figure.Name().find_first_of("(_"));
}

bool IsOnScreen(const Object& figure) {
  return figure.Layer() == Layers::UI;
}

}  // namespace

void SeenOnce::Describe(Type<SeenOnce>& type) {
  type.Base<Component>();
}

void SeenOnce::OnCreated() {
  for (const Ref<Animator>& animator : World::FindAll<Animator>()) {
    Object& other = animator->Owner();
    if (&other == &Owner() || HeroOf(other) != HeroOf(Owner())) continue;
    if (!IsOnScreen(other)) {
      Hide(other);
    } else if (const Ref<SeenOnce> nearer = IsOnScreen(Owner()) ? nullptr : other.Get<SeenOnce>()) {
      nearer->Hide(Owner());
    }
  }
}

void SeenOnce::OnDestroyed() {
  if (_hidden.empty()) return;
  for (const Ref<Renderer>& renderer : _hidden) {
    if (renderer) renderer->SetEnabled(true);
  }
  // The next scene may have begun, and shows him too.
  for (const Ref<SeenOnce>& next : World::FindAll<SeenOnce>()) {
    if (HeroOf(next->Owner()) == HeroOf(Owner()) && IsOnScreen(next->Owner())) next->OnCreated();
  }
}

void SeenOnce::Hide(const Object& figure) {
  for (const Ref<Renderer>& renderer : figure.GetAllInTree<Renderer>()) {
    if (!renderer->Enabled()) continue;
    renderer->SetEnabled(false);
    _hidden.push_back(renderer);
  }
}
