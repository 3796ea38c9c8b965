#pragma once

#include "engine/base/Action.h"

class HeroList;
class VersusSlots;

// What the tutorial points at on the versus screen: the first heroes of a team, and later the swap of one for
// a hero who has just been won.
class VersusTutorial {
 public:
  // Not before a battle that weakens him.
  static bool IsToBeSwappedIn(const std::string& protoId, const std::string& battleId);
  // After every change of the team. `add` takes a hero's id.
  static void Guide(const HeroList& list, const VersusSlots& slots, const std::string& battleId,
                    const Action<const std::string&>& add);
};
