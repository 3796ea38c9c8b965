#pragma once

#include "game/alliance/AllianceMissionInfo.h"
#include "game/alliance/BaseAllianceHUB.h"

class Grid;
class Label;
class ProgressBar;
class ScrollView;
class Sprite;

// How far a goal has come, and what it brings.
class AllianceGoalPanel final : public Component {
 public:
  static void Describe(Type<AllianceGoalPanel>& type);
  void ShowGoal(const AllianceMissionGoalInfo& goal);

 private:
  void ShowReward(const AllianceMissionGoalInfo& goal);

  Ref<Label> title, completeLabel, rewardLabel, barLabel, amountLabel;
  Ref<ProgressBar> progressBar;
  Ref<Sprite> foreground;
  Ref<Widget> reward;
  Ref<Object> collectButton;  // of the player's own goals
};

// Somebody who has helped with the mission.
class AllianceMissionContributorItemHub final : public Component {
 public:
  static void Describe(Type<AllianceMissionContributorItemHub>& type);
  void Setup(const AllianceContributorEntry& contributor, const std::vector<Reward>& rewards);
  void InspectPlayer();

 private:
  Ref<Label> rankLabel, nameLabel, playerLevelLabel, rewardAmountLabel;
  Ref<Sprite> bg;
  Ref<Widget> leaderPosition, rewardPosition;
  std::string _userId;
};

// The mission of the alliance: what it asks for, how far it has come, and who has helped.
class AllianceMissionTabHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceMissionTabHub>& type);

  void OnMissionButtonClick();
  void OnButtonClick();

  void Setup(const Json::Value& data) override;

 private:
  void InitMissions();
  void InitContributors();
  void UpdateTimeLeft(int64_t seconds);
  void LoadCharacterPortraits(Grid& grid, const std::vector<std::string>& heroes,
                              const AllianceMissionGoalInfo* goal);
  void OnMissionCollect();

  Ref<Object> mission, noMission, heroTemplate;
  Ref<Label> timeRemainingLabel, currentMissionTitleLabel, currentMissionDescLabel, characterRequiredLabel,
      nextMissionTitleLabel, nextMissionDescLabel, scaledRewardsInfo;
  Ref<Grid> currentMissionRequiredCharactersGrid, nextMissionRequiredCharactersGrid, contributorGrid;
  Ref<ScrollView> contributorScrollView;
  Ref<AllianceGoalPanel> collectiveGoal, individualGoal;

  bool _requestingCollect = false;
};
