#pragma once

#include "engine/objects/Object.h"
#include "game/teams/TeamScreens.h"

class Label;
class MoveIcon;

// The bond of the whole team, or how to get one.
class VersusTeamSynergyInfoHub final : public Component {
 public:
  static void Describe(Type<VersusTeamSynergyInfoHub>& type);

  // Returns whether the team has an active bond. The text ids are for a team without a bond.
  bool UpdateTeamSynergy(const TeamScreens::Slots& team,
                         const std::string& titleWithout = "tf_versus_no_team_synergy_bonus_title",
                         const std::string& textWithout = "tf_versus_no_team_synergy_bonus_desc");

 private:
  Ref<Label> synergyTitle, synergyDescription;
  Ref<MoveIcon> synergyIcon;
};
