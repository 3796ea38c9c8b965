#pragma once

#include "game/ui/framework/ScreenOf.h"

class Grid;
class Label;

// A longer description of a mission, with a button that leads to where the player can complete it. The
// parameter is the mission's id.
class MissionInfoHub final : public ScreenOf<std::string> {
 public:
  static constexpr const char* UIKey = "skyholm.missions.missionInfo";
  static void Describe(Type<MissionInfoHub>& type);

  void OnClose() { OnBack(); }
  void OnGoClicked();

  void OnEnter(const std::string& id) override;
  void OnBack() override;

 private:
  void ShowRewards(const std::string& missionProtoID);

  Ref<Label> TitleLabel, ObjectiveLabel, DescriptionLabel;
  Ref<Grid> RewardsGrid;
  Ref<Object> goButton;

  std::string _actionURL;
};
