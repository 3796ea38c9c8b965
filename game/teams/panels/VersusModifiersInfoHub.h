#pragma once

#include "engine/objects/Object.h"
#include "game/teams/TeamScreens.h"

class VersusRows;

// The effects of a battle's stage on each hero of the team.
class VersusModifiersInfoHub final : public Component {
 public:
  static void Describe(Type<VersusModifiersInfoHub>& type);

  static bool HasBonusHeroes(const std::string& battleId);  // heroes who win more trophies there

  // Returns whether the battle has any effect on the team.
  bool UpdateModifiers(const TeamScreens::Slots& team, const std::string& battleId);

 private:
  Ref<VersusRows> rows;
};
