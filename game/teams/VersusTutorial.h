#pragma once

#include "engine/base/Action.h"

class HeroList;
class VersusSlots;

// What the tutorial points at on the screen before a battle: first the heroes for a new team, and later how
// to replace one of them with a hero whom the player has just won.
class VersusTutorial {
 public:
  // False before a battle that weakens the hero.
  static bool IsToBeSwappedIn(const std::string& protoId, const std::string& battleId);
  // Call this after every change of the team. `add` takes a hero's id.
  static void Guide(const HeroList& list, const VersusSlots& slots, const std::string& battleId,
                    const Action<const std::string&>& add);
};
