#pragma once

#include "game/ui/framework/ScreenOf.h"

class Grid;
class VersusTeamSynergyInfoHub;
class Widget;

// What joins all heroes of one of the teams that are looked at, if anything does.
class TeamSynergyPopupHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "TeamSynergyPopup";
  static void Describe(Type<TeamSynergyPopupHub>& type);

  static void Show(int32_t superteamIndex);

  void OnEnter(const Json::Value& query) override;

 private:
  Ref<Grid> heroGrid;
  Ref<Widget> heroNode;  // the pattern of a hero's place
  Ref<VersusTeamSynergyInfoHub> synergy;
};
