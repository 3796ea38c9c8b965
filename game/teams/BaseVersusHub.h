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

// What the screens before a fight share: the place behind, the team on the left, panels about it on the
// right, the other heroes below. Once the fight has begun the screen is gone; if it does not begin, it can be
// used again.
class BaseVersusHub : public UIElement {
 public:
  static void Describe(Type<BaseVersusHub>& type);

  void OnBack() override;

 protected:
  virtual void PopulatePickerGrid() = 0;
  virtual void UpdateSuperTeam() = 0;
  virtual void SetFightStarted(bool started);
  // Or a fight is being started.
  bool IsLeaving() const { return _isFightStarted || Screens::IsLeaving(PanelId); }

  // With no battle there is no picture behind.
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
