#pragma once

#include "game/ui/framework/ScreenOf.h"

class Grid;
class VersusTeamSynergyInfoHub;
class Widget;

// The bond between all heroes of the shown team, if there is one.
class TeamSynergyPopupHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "TeamSynergyPopup";
  static void Describe(Type<TeamSynergyPopupHub>& type);

  static void Show(int32_t superteamIndex);

  void OnEnter(const Json::Value& query) override;

 private:
  Ref<Grid> heroGrid;
  Ref<Widget> heroNode;  // the template for a hero's place
  Ref<VersusTeamSynergyInfoHub> synergy;
};
