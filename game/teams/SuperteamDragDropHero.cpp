#include "game/teams/SuperteamDragDropHero.h"

#include "engine/objects/World.h"
#include "game/teams/SuperteamUI2Controller.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<SuperteamDragDropHero> registered;

SuperteamDragDropHero::SuperteamDragDropHero() {
  cloneOnDrag = true;
  restriction = DragRestriction::Vertical;
}

std::string SuperteamDragDropHero::GetCharacterID() const {
  const Ref<HeroPickerItemController> card = Owner().GetInTree<HeroPickerItemController>();
  return card ? card->CharacterID() : "";
}

void SuperteamDragDropHero::OnDragDropStart() {
  DragItem::OnDragDropStart();
  if (const auto screen = World::FindFirst<SuperteamUI2Controller>())
    screen->OnDragStarted({this, &SuperteamDragDropHero::DestroyBeforeRelease});
  if (const auto card = Owner().GetInTree<HeroPickerItemController>()) card->ShowDragBorder();
  UISoundManager::Play("Select");
}

void SuperteamDragDropHero::OnDragDropRelease(Ref<Object> surface) {
  const std::string hero = GetCharacterID();
  if (const auto screen = World::FindFirst<SuperteamUI2Controller>()) screen->OnDropHeroOn(hero, surface);
  DestroyBeforeRelease();
}
