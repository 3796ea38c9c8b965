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

// The screen where players put their teams together. The team stands in its room, and the other heroes are
// listed below. A tap adds or removes a hero, and heroes can be dragged to a place. Other players' teams can
// only be looked at. Changes go into the SuperteamManager's copy of the teams. It is sent to the server a few
// seconds after the last change, and when the screen closes.
class SuperteamUI2Controller final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "zozerev.superteam";
  static void Describe(Type<SuperteamUI2Controller>& type);

  static void Show();

  void OnTeamClicked(int32_t teamNum);
  void OnLeftClicked() { SwitchTeam(_superteamIndex - 1); }
  void OnRightClicked() { SwitchTeam(_superteamIndex + 1); }
  void OnTeamNameClicked();
  void OnAddHeroToSuperTeam(const std::string& characterID);  // to the first free place
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);

  // --- dragging a card. During that time, the player cannot switch to another team.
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
  std::vector<Action<>> exitTasks;  // one for each card that is being dragged
  bool changingTeam = false;        // so that only one tap per frame changes the team
  bool _statsVisible = false;
  Listening _heard;
};
