#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/ScheduledEvent.h"
#include "game/hub/SkyholmScreen.h"

class BadgeBehaviour;
class BoxCollider;
class Button;
class ChatTickerHub;
class Grid;
class Label;
class ProgressBar;
class Sprite;
class UITopBarHub;
class VFXBase;
class Widget;
struct IBadgeContext;

// The screen over the hub. It shows the player's name and possessions, and leads to every feature.
class SkyholmUIController final : public SkyholmScreen {
 public:
  static void Describe(Type<SkyholmUIController>& type);

  static Ref<SkyholmUIController> GetActive();  // null while none is open

  // --- set by the layout
  Ref<Label> usernameLabel, userLevelLabel, userLevelProgressPercentage;
  Ref<ProgressBar> userLevelProgress;
  Ref<UITopBarHub> topBarHub;
  Ref<Label> storeLabel, missionLabel, heroesLabel, teamsLabel, socialLabel, allianceLabel;
  Ref<Widget> missionRoomButton, allianceRoomButton;
  Ref<Button> inboxButton, chatButton, optionsButton, pvpTop100Button, allianceMissionsButton;
  Ref<Label> pvpTop100TimerLabel;
  Ref<Button> specialOfferButton;  // while the market has an offer for the player
  Ref<Label> specialOfferTimerLabel;
  std::vector<Ref<Object>> ContainerButtons;  // shown and hidden together
  std::vector<Ref<Grid>> Grids;
  Ref<BadgeBehaviour> heroesBadge, missionsBadge;
  Ref<ChatTickerHub> chatTickerHub;
  // A layout may have these; they are never shown.
  Ref<Sprite> pvpLeagueIcon, userRenameIcon;
  Ref<BoxCollider> userNameInput;
  Ref<Button> leaderboardButton;
  Ref<Button> ktplayButton;  // while the community's window can be opened

  Ref<UITopBarHub> TopBarHub() const { return topBarHub; }
  void SetCurrentCardRoomVFXInstance(Ref<VFXBase> effect) { _cardRoomVFXInstance = effect; }  // ends with it
  void SetVisibility(bool visible, const Action<>& callback = {});
  void SetButtonsVisible(bool visible);

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override { ShowQuitDialog(); }
  void OnFrame() override;

  // --- the buttons and prompts (SkyholmUIActions.cpp)
  std::vector<Action<>> OnHomeClicked;

  void OnHeroesClick();
  void OnSuperteamClick();
  void OnShopClick();
  void OnChatClick();
  void OnAllianceClick();
  void OnAllianceMissionClick();
  void OnPvPTop100Click();
  void OnSpecialOfferClick();
  void OnNewsClick();
  void OnOptionsClick();
  void OnUserNameClick();
  void OnHomeButton();
  void OnPressKTPlay();

  static void ShowQuitDialog();
  static void CancelQuitDialog();
  static bool ShowingAndroidQuitDialog();

 private:
  static void DescribeActions(Type<SkyholmUIController>& type);
  void ShowMaximumLevelNotice();
  void ShowLeagueRewardNotice();

  void Listen();
  void OnPlayerChanged();
  void SetSceneOn(bool isOn);

  void Refresh();
  void UpdateCurrencies();
  void UpdateName();
  void SetupChat();
  void SetCaptions();
  void HideWhatIsNeverShown();
  void ForgetPastEvents();
  void MakeRoomForRoundCorners();

  std::optional<ScheduledEvent> GetFirstPvpSchedule() const;
  void SetPvPTop100ButtonVisible(bool visible);
  void UpdatePvPTop100Button();
  void UpdateSpecialOfferButton();
  void CheckKTPlayAvailability();
  void RepositionGrids();

  std::shared_ptr<const IBadgeContext> ContextOf(const BadgeBehaviour& badge) const;
  void SetupBadges();
  void TeardownBadges();

  Listening _heard;
  int32_t _updateTask = -1;
  int64_t _lastUserXP = -1;
  Ref<VFXBase> _cardRoomVFXInstance;
  std::optional<ScheduledEvent> _firstEventScheduleInfo;  // the tournament with the countdown
  bool _performingSocialAuth = false;
  bool _badgesSetup = false;
  bool _hasRoomForCorners = false;
  bool _isSceneOn = false;  // a cutscene is playing, which always hides the buttons
};
