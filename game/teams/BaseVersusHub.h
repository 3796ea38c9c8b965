#pragma once

#include "game/cellar/Listening.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/flow/Screens.h"

class HeroList;
class Label;
class SmartUITexture;
class UITopBarHub;
class VersusInfoBar;
class VersusModifiersInfoHub;
class VersusSlots;
class VersusTeamLeaderInfoHub;

// What the screens before a battle have in common: the place in the background, the team on the left, panels
// about it on the right, and the other heroes below. When the battle has begun, the screen is removed. If it
// does not begin, the player can go on using the screen.
class BaseVersusHub : public UIElement {
 public:
  static void Describe(Type<BaseVersusHub>& type);

  void OnBack() override;

 protected:
  virtual void PopulatePickerGrid() = 0;
  virtual void UpdateSuperTeam() = 0;
  virtual void SetFightStarted(bool started);
  // True while a battle is being started, too.
  bool IsLeaving() const { return _isFightStarted || Screens::IsLeaving(PanelId); }

  // Without a battle, there is no picture in the background.
  void SetTheStage(const std::string& battleId, const Ref<UITopBarHub>& topBar);
  void ShowPower(const std::string& teamName, int32_t power, int32_t recommended);
  void ShowLeaderAndModifiers(const TeamScreens::Slots& team, const std::string& battleId);

  Listening _heard;
  Ref<VersusSlots> slots;
  Ref<HeroList> heroList;
  Ref<VersusInfoBar> infoBar;
  Ref<UITopBarHub> _topBar;

 private:
  Ref<SmartUITexture> backdrop;
  Ref<Label> teamPowerLabel, LeaderMoveDescription;
  Ref<VersusTeamLeaderInfoHub> TeamLeaderInfoHub;
  Ref<VersusModifiersInfoHub> ModifiersInfoHub;
  Ref<Object> Scrim;
  bool _isFightStarted = false;
};
