#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"

class CurrencyButton;
class Grid;
class HeroList;
class Label;
class ProgressBar;
class ScrollView;
class SurvivalModeMapEventCardUIController;
class SurvivalModeMapEventInfoUIController;
class SurvivalModeMapMarkerUIController;
class UIButton;
class Widget;

// The screen of the long table: the day's threats in a list and on the map, their enemies, the rewards, and
// the condition of the heroes after the last battle.
class SurvivalModeMapUIController final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "SurvivalModeMapUI";
  static void Describe(Type<SurvivalModeMapUIController>& type);

  static void Show();  // does nothing before the day's data are loaded

  void OnEventClicked(const std::string& nodeProtoId, float delay = 0);  // the panel comes after the delay
  void ShowRewards();                                                    // and hides them again
  void OnRequestPaidReset();
  void InfoButtonPress();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnFrame() override;

 private:
  using Card = SurvivalModeMapEventCardUIController;

  void OnBackClicked() override;
  void ShowRun();
  void SayThatTheDayHasTurned();
  void RefreshMapUI();
  void PopulateEventList();
  void PopulateRewardList();
  void ShowRewardPanel(bool shown);
  void PopulatePickerGrid();
  void UpdateThreatsInfo();
  Ref<Card> FirstOpenCard() const;
  void OnLockedClicked() const;

  Ref<Widget> mapTexture;
  Ref<Object> MapMarkerTemplate, EventCardTemplate, RewardCardTemplate;
  Ref<Grid> EventGrid, RewardGrid;
  Ref<ScrollView> EventScrollView, RewardScrollView;
  Ref<SurvivalModeMapEventInfoUIController> EventInfoCard;
  Ref<Object> RewardPanel;
  Ref<Label> allNodesCompleteLabel;  // in place of the list
  Ref<UIButton> RewardButton;
  Ref<CurrencyButton> resetButton;
  Ref<Label> timeRemainingLabel, threatDescription, threatSubDescription;
  Ref<ProgressBar> threatProgress;
  Ref<HeroList> heroList;

  std::vector<Ref<Card>> _eventCardList;
  std::vector<Ref<SurvivalModeMapMarkerUIController>> _mapMarkers;
  std::string _lastClickedEvent;
  int64_t _lastTimeRemaining = -1;
  bool _saidThatAllIsQuiet = false;
  Listening _heard;
};
