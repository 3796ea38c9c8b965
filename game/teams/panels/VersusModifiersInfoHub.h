#pragma once

#include "engine/objects/Object.h"
#include "game/teams/TeamScreens.h"

class VersusRows;

// What the stage of a battle does to each hero of the team.
class VersusModifiersInfoHub final : public Component {
 public:
  static void Describe(Type<VersusModifiersInfoHub>& type);

  static bool HasBonusHeroes(const std::string& battleId);  // who bring more trophies there

  bool UpdateModifiers(const TeamScreens::Slots& team,
                       const std::string& battleId);  // whether it does anything

 private:
  Ref<VersusRows> rows;
};
