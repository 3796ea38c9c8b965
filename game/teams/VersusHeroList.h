#pragma once

#include "engine/base/Action.h"

class CharacterInstance;
class HeroList;
struct VersusScreenParams;

// Lists heroes for a battle, the most useful first: the player's own heroes who may take part, heroes who can
// be unlocked, and, if the battle has conditions, suitable heroes whom the player must still find, in gray.
class VersusHeroList {
 public:
  using IsFallen = bool (*)(const CharacterInstance&);

  // `isFallen` is for the survival mode, where heroes may have died in an earlier battle.
  static void Populate(HeroList& list, const VersusScreenParams& battle,
                       const Action<const std::string&>& onPicked, IsFallen isFallen = nullptr);
};
