#pragma once

#include "game/arena/PvPMatchManager.h"
#include "game/cellar/Listening.h"
#include "game/data/records/ScheduledEvent.h"
#include "game/ui/framework/UIElement.h"

class CurrencyButton;
class Grid;
class Label;
class ProgressBar;
class PvpLogsElementHub;
class PvpMatchesElementHub;
class PvpRewardsElementHub;
class PvpTopElementHub;
class ScrollView;
class SmartUITexture;
class Sprite;
class TabRow;
class UIButton;
class UITopBarHub;
class Widget;

// The arena: opponents, attacks on the player, the leaderboard, and the rewards of the leagues. The four tabs
// share one list, which is filled when the reply to a tab's request arrives.
class PvpHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.pvp";
  static constexpr EventName<> CheckPVPInspectFTUEEvent{"CheckPVPInspectFTUEEvent"};  // the rules were closed
  JSON_MEMBER_ENUM(PvpTabType, Matches, Logs, Top, Rewards);
  static void Describe(Type<PvpHub>& type);

  static void Show(const std::string& pvpId, PvpTabType tab = PvpTabType::Matches);

  void SelectTab(const std::string& tabType);
  void InformationButtonClicked();
  void OnStoreClicked();
  void RefreshMatches();
  void CollectAllMatchesWon();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;
  void OnFrame() override;

 private:
  void Listen();
  void Begin();
  void ShowTopBar();
  void ShowPartsOf(PvpTabType tab);

  void SetupCurrentTab();
  void SetupMatches();
  void OnMatches(const Json::Value& reply);
  void SetupStreak(int32_t won, int32_t total);
  void SetupStreakReward();
  void AskBeforeRefresh();
  void OfferInspectStep();
  void SetupLogs();
  void SetupLeaderboardRanks();
  Routine InstantiateTop100();
  void SetupRewards();
  void ShowRewards(const Json::Value& reply);

  void ClearElements();
  void Arrange();
  template <class Row, class Record>
  void AddRow(const Ref<Row>& rowTemplate, const Record& record);

  void RefreshRewards();
  bool IsOver() const;
  void SayThatItIsOver();

  Ref<SmartUITexture> backdrop;
  Ref<TabRow> tabs;
  Ref<Grid> pvpElementGrid;
  Ref<PvpMatchesElementHub> matchesTemplate;
  Ref<PvpLogsElementHub> logTemplate;
  Ref<PvpTopElementHub> topTemplate;
  Ref<PvpRewardsElementHub> rewardTemplate;
  Ref<ScrollView> scrollView;
  Ref<CurrencyButton> refreshButton;
  Ref<UIButton> collectButton, storeButton;
  Ref<Widget> yourRankContainer;
  Ref<Label> yourRankNumber;
  Ref<Sprite> yourRankIcon;
  Ref<Label> rewardTimeLeft, winStreakLabel, winStreak, norevenge, hint;
  Ref<ProgressBar> winStreakBar;
  Ref<Widget> winStreakReward;

  Json::Value _args;
  std::string _pvpEventId;
  PvpTabType _currentTab = PvpTabType::Matches;
  Ref<UITopBarHub> _topBar;
  std::optional<ScheduledEvent> _schedule;
  std::optional<int64_t> _cycle;  // of the leaderboard
  std::string _completionRewardId;
  bool _isReady = false;  // the tournaments are loaded
  bool _hasAskedForRewards = false;
  RoutineHandle _filling;
  Listening _heard;
};
