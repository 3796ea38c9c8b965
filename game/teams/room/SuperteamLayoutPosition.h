#pragma once

#include "engine/objects/Object.h"

class AmbientSpawnNode;

JSON_ENUM(SuperteamLayoutCharacterSize, Small = 1, Large = 2, Medium = 3);

// One place of a team that stands in the hub, and for how large a hero it is meant.
class SuperteamLayoutPosition final : public Component {
 public:
  static void Describe(Type<SuperteamLayoutPosition>& type);

  SuperteamLayoutCharacterSize characterSize = SuperteamLayoutCharacterSize::Small;
  Ref<AmbientSpawnNode> position;
};
