#pragma once

#include "game/alliance/AllianceMissionInfo.h"
#include "game/alliance/BaseAllianceHUB.h"

class Grid;
class Label;
class ProgressBar;
class ScrollView;
class Sprite;

// The progress of a goal, and its reward.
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
  Ref<Object> collectButton;  // only for the player's own goals
};

// A player who has contributed to the mission.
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

// The alliance's mission: what it asks for, its progress, and who has contributed.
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
