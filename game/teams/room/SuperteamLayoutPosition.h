#pragma once

#include "engine/objects/Object.h"

class AmbientSpawnNode;

JSON_ENUM(SuperteamLayoutCharacterSize, Small = 1, Large = 2, Medium = 3);

// A place for one hero of a team in the hub, and the size of the heroes that it is meant for.
class SuperteamLayoutPosition final : public Component {
 public:
  static void Describe(Type<SuperteamLayoutPosition>& type);

  SuperteamLayoutCharacterSize characterSize = SuperteamLayoutCharacterSize::Small;
  Ref<AmbientSpawnNode> position;
};
