#pragma once

#include "engine/base/Action.h"

class CharacterInstance;
class HeroList;
struct VersusScreenParams;

// Who is offered for a battle, the most useful first: the player's heroes that it does not shut out, those
// who wait to be unlocked, and, for a battle with conditions, in gray those whom the player has yet to find.
class VersusHeroList {
 public:
  using IsFallen = bool (*)(const CharacterInstance&);

  // In the survival mode some have fallen before.
  static void Populate(HeroList& list, const VersusScreenParams& battle,
                       const Action<const std::string&>& onPicked, IsFallen isFallen = nullptr);
};
