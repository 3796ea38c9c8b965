#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class Toggle;

// On a toggle: the panel about the team that it opens.
class VersusInfoPanel final : public Component {
 public:
  JSON_MEMBER_ENUM(InfoPanelType, TeamSynergy, TeamLeader, Bonds, Modifiers, SpecialInfo);
  static void Describe(Type<VersusInfoPanel>& type);

  // How all panels of that side come and go. Each has a position tween.
  static void SlideIn(Object& panel);
  static void SlideOut(Object& panel);
  static void FadeOut(Object& panel);

  InfoPanelType GetPanelType() const { return panelType; }
  void Select();
  void Deselect(bool tweenLeft);
  void SetMarked(bool marked) { mark->SetActive(marked); }  // what it tells of counts in this battle
  void SetBroken(bool broken);                              // and keeps the team from it

 private:
  InfoPanelType panelType = InfoPanelType::TeamSynergy;
  Ref<Object> infoHub, selectHighlight, mark;
};

// The toggles of a screen, of which one at most is on.
class VersusInfoBar final : public Component {
 public:
  static void Describe(Type<VersusInfoBar>& type);

  Action<> onOpened, onClosed;  // what the panels lie over makes room, and comes back

  Ref<VersusInfoPanel> GetToggleButton(VersusInfoPanel::InfoPanelType type) const;  // null if there is none
  void ToggleInfoButtonClick();
  void CloseInfoPanels();

 private:
  std::vector<Ref<Toggle>> toggleButtons;
};
