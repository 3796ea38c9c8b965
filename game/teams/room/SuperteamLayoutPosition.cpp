#include "game/teams/room/SuperteamLayoutPosition.h"

#include "engine/objects/References.h"
#include "game/hub/CharacterSpawner.h"

static const Json::Registered<SuperteamLayoutPosition> registered;

void SuperteamLayoutPosition::Describe(Type<SuperteamLayoutPosition>& type) {
  type.Base<Component>();
  JSON_FIELDS(SuperteamLayoutPosition, characterSize, position);
}
