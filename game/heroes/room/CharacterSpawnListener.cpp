#include "game/heroes/room/CharacterSpawnListener.h"

#include "game/app/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmState.h"

static const Json::Registered<CharacterSpawnListener> registered;

Routine CharacterSpawnListener::Listen() {
  while (!OstrelApp::Instance()) co_await NextFrame();
  OstrelApp::Instance()->GetEventManager().AddListener(this, HeroEvents::LevelUpToggle);
  OstrelApp::Instance()->GetEventManager().AddListener(this, SkyholmState::ReturnToMainMenuEventName);
}

void CharacterSpawnListener::OnDestroyed() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->GetEventManager().DetachListener(this, HeroEvents::LevelUpToggle);
  app->GetEventManager().DetachListener(this, SkyholmState::ReturnToMainMenuEventName);
}

bool CharacterSpawnListener::HandleEvent(const IEvent& event) {
  const bool* open = event.Read(HeroEvents::LevelUpToggle);
  MoveOut(open && *open);
  return false;
}

void CharacterSpawnListener::MoveOut(bool out) {
  const Ref<AmbientSpawnNode> node = Owner().GetInTree<AmbientSpawnNode>();
  if (!node || _moved == out) return;
  if (out) _place = node->Owner().LocalPosition();
  node->Owner().SetLocalPosition(out ? Vec3(10000) : _place);
  _moved = out;
}
