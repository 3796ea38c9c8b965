#pragma once

#include "game/ui/framework/ScreenOf.h"

class Grid;
class Label;

// What a mission is about, in more words, and the way to where it is fulfilled. It is entered with the
// mission's id.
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
