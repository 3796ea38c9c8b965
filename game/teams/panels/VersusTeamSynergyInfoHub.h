#pragma once

#include "engine/objects/Object.h"
#include "game/teams/TeamScreens.h"

class Label;
class MoveIcon;

// The bond of the whole team, or how to come by one.
class VersusTeamSynergyInfoHub final : public Component {
 public:
  static void Describe(Type<VersusTeamSynergyInfoHub>& type);

  bool UpdateTeamSynergy(const TeamScreens::Slots& team);  // whether it has one that is active

 private:
  Ref<Label> synergyTitle, synergyDescription;
  Ref<MoveIcon> synergyIcon;
};
