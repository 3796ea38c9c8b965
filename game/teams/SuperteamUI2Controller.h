#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"
#include "game/ui/kit/keyboard/TextEntryWrapper.h"

class HeroList;
class IProfile;
class Sprite;
class SuperteamHeroNameController;
class SuperteamSkyholmRoom;
class TabRow;
class UIButton;
class UITopBarHub;
class Widget;

// Where the player puts the teams together: the team stands in its room, the other heroes wait below. They
// join and leave by a tap, and can be carried to a place. Somebody else's teams are only looked at. It
// changes the SuperteamManager's copy of the teams, which goes to the server a few seconds after the last
// change, and when the screen is left.
class SuperteamUI2Controller final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "zozerev.superteam";
  static void Describe(Type<SuperteamUI2Controller>& type);

  static void Show();

  void OnTeamClicked(int32_t teamNum);
  void OnLeftClicked() { SwitchTeam(_superteamIndex - 1); }
  void OnRightClicked() { SwitchTeam(_superteamIndex + 1); }
  void OnTeamNameClicked();
  void OnAddHeroToSuperTeam(const std::string& characterID);  // into the first free place
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);

  // --- a card that is carried. While one is, the team cannot be changed for another.
  void OnDragStarted(Action<> exitTask);
  void OnDropHeroOn(const std::string& characterID, const Ref<Object>& surface);

  using BaseRoomUIController::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBackClicked() override;
  void OnFrame() override;

 private:
  IProfile& Shown() const;
  bool IsMine() const;
  void Setup();
  void SetupTopBar();
  void ShowInspectedPlayer();

  void SwitchTeam(int32_t index);
  void PopulatePickerGrid();
  void UpdateSuperTeam();
  void UpdateSuperteamDisplay();
  void UpdateBondButtons();
  void UpdateTeamPower();
  bool MayEditByTap();
  void RunExitTasks();
  void OnTeamEdited();

  void OnSuperteamRename(const std::string& name);
  void OnBondClicked(int32_t index);
  void OnTeamSynergyClicked();
  void OnStatsClick();
  void OnHeroesClicked();
  void OpenHero(const std::string& characterID);

  std::vector<Ref<SuperteamHeroNameController>> heroNames;
  std::vector<Ref<UIButton>> bondButtons;
  Ref<TabRow> teamButtons;
  Ref<HeroList> heroList;
  Ref<Label> teamPowerLabel;
  Ref<Object> buttonLeft, buttonRight, statsPanel, HeroesButton;
  Ref<Object> PlayerInspect, renameSign;
  Ref<Label> PlayerName, PlayerLevel, TrophiesCount, AllianceName;
  Ref<Widget> AllianceIcon;
  Ref<Sprite> LeagueIcon;

  int32_t _superteamIndex = 0;
  Ref<SuperteamSkyholmRoom> _room;
  Ref<UITopBarHub> _topBar;
  std::optional<TextEntryWrapper> _textEntryWrapper;
  std::vector<Action<>> exitTasks;  // of the cards in the air
  bool changingTeam = false;        // one tap a frame changes it
  bool _statsVisible = false;
  Listening _heard;
};
