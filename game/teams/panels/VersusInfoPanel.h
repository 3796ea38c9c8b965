#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class Toggle;

// A component of a toggle that opens a panel about the team.
class VersusInfoPanel final : public Component {
 public:
  JSON_MEMBER_ENUM(InfoPanelType, TeamSynergy, TeamLeader, Bonds, Modifiers, SpecialInfo);
  static void Describe(Type<VersusInfoPanel>& type);

  // How all panels on that side appear and disappear. Each needs a position tween.
  static void SlideIn(Object& panel);
  static void SlideOut(Object& panel);
  static void FadeOut(Object& panel);

  InfoPanelType GetPanelType() const { return panelType; }
  void Select();
  void Deselect(bool tweenLeft);
  void SetMarked(bool marked) { mark->SetActive(marked); }  // its contents matter in this battle
  void SetBroken(bool broken);                              // the team breaks one of its rules

 private:
  InfoPanelType panelType = InfoPanelType::TeamSynergy;
  Ref<Object> infoHub, selectHighlight, mark;
};

// The toggles of a screen. At most one of them is on.
class VersusInfoBar final : public Component {
 public:
  static void Describe(Type<VersusInfoBar>& type);

  Action<> onOpened, onClosed;  // to hide what is behind the panels, and to show it again

  Ref<VersusInfoPanel> GetToggleButton(VersusInfoPanel::InfoPanelType type) const;  // null if there is none
  void ToggleInfoButtonClick();
  void CloseInfoPanels();

 private:
  std::vector<Ref<Toggle>> toggleButtons;
};
