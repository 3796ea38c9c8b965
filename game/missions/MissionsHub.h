#pragma once

#include "engine/objects/Layout.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/cellar/Moment.h"
#include "game/ui/framework/UIElement.h"

class BadgeBehaviour;
class Grid;
class Label;
class MissionPrototype;
class MissionsItemHub;
class ScrollView;
class Sprite;
class UIButton;

// The screen of the missions, with one tab each for daily missions, the story and achievements.
class MissionsHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.missions";
  static constexpr EventName<std::string> SelectTabEventName{"SelectMissionsTab"};
  static void Describe(Type<MissionsHub>& type);

  JSON_MEMBER_ENUM(MissionTabType, DailyMissions, StoryMissions, Achievements);

  struct MissionsTab {
    MissionTabType tabType = MissionTabType::DailyMissions;
    Ref<UIButton> button;
    Ref<Sprite> enabledButton, disabledButton;
    TextId emptyListLocKey;
    static void Describe(Type<MissionsTab>& type);
  };

  void OnAndroidAchivementsButtonClicked();
  void InformationButtonClicked();

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  void Listen();
  void SetupTabs();
  void SetupBadges();
  void ExplainDailies();
  void OfferToTutorial();
  void SelectTab(const std::string& tabName);
  MissionTabType TabToBeginWith() const;
  void UpdateDailyTab(const MissionsTab& tab);
  void TryDisplayDailyMissionTierPopup(const std::shared_ptr<const MissionPrototype>& collected);
  void UpdateTimeLeft();
  void AskForNewDay();
  void OnProfileLoaded();

  void DrawItems();
  void ClearItems();
  void SetupEmptyState(bool isEmpty);
  void AddItem(const std::string& missionProtoID, bool completedMission);

  std::vector<MissionsTab> tabs;
  Ref<Grid> missionItems;
  Ref<MissionsItemHub> templateHub;
  Ref<ScrollView> scrollView;
  Ref<Label> emptyListLabel, dailyTimeLeftLabel;
  Ref<Object> androidAchievementsButton;
  Ref<Sprite> missionsInfoButton;
  Ref<BadgeBehaviour> dailyBadge, storyBadge;

  MissionTabType _currentTab = MissionTabType::DailyMissions;
  Moment _newDay;
  bool _waitsForNewDay = false;
  Listening _heard;
};
