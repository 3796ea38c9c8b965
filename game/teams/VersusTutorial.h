#pragma once

#include "engine/base/Action.h"

class HeroList;
class VersusSlots;

// What the tutorial points at on the versus screen: the first heroes of a team, and later the swap of one for
// a hero who has just been won.
class VersusTutorial {
 public:
  static bool IsToBeSwappedIn(std::string_view protoId);
  // After every change of the team. `add` takes a hero's id.
  static void Guide(const HeroList& list, const VersusSlots& slots, const Action<const std::string&>& add);
};
