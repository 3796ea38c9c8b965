#include "game/teams/panels/VersusInfoPanel.h"

#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Toggle.h"
#include "engine/toolkit/Tweens.h"

static const Json::Registered<VersusInfoPanel> registeredPanel;
static const Json::Registered<VersusInfoBar> registeredBar;

void VersusInfoPanel::Describe(Type<VersusInfoPanel>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusInfoPanel, panelType, infoHub, selectHighlight, mark);
}

void VersusInfoPanel::SlideIn(Object& panel) {
  panel.SetActive(true);
  TweenPosition& slide = *panel.Get<TweenPosition>();
  slide.PlayForward();
  slide.ResetToBeginning();
  TweenAlpha::Begin(panel, 0.01f, 1);
}

void VersusInfoPanel::SlideOut(Object& panel) {
  panel.Get<TweenPosition>()->PlayBackward();
  TweenAlpha::Begin(panel, 0.2f, 0);
}

void VersusInfoPanel::FadeOut(Object& panel) {
  TweenAlpha::Begin(panel, 0.15f, 0);
}

void VersusInfoPanel::Select() {
  selectHighlight->SetActive(true);
  SlideIn(*infoHub);
}

void VersusInfoPanel::Deselect(bool tweenLeft) {
  if (!selectHighlight->ActiveSelf()) return;
  selectHighlight->SetActive(false);
  if (tweenLeft) return SlideOut(*infoHub);
  TweenAlpha::Begin(*infoHub, 0.125f, 0);
}

void VersusInfoPanel::SetBroken(bool broken) {
  mark->Get<Sprite>()->SetSpriteName(broken ? "icon_stop_versus" : "icon_req_versus");
}

void VersusInfoBar::Describe(Type<VersusInfoBar>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusInfoBar, toggleButtons);
  type.Operation("ToggleInfoButtonClick", &VersusInfoBar::ToggleInfoButtonClick);
  type.Operation("CloseInfoPanels", &VersusInfoBar::CloseInfoPanels);
}

Ref<VersusInfoPanel> VersusInfoBar::GetToggleButton(VersusInfoPanel::InfoPanelType type) const {
  for (const Ref<Toggle>& toggle : toggleButtons) {
    const Ref<VersusInfoPanel> panel = toggle->Owner().Get<VersusInfoPanel>();
    if (panel->GetPanelType() == type) return panel;
  }
  return nullptr;
}

// If one panel replaces another, this runs for both toggles.
void VersusInfoBar::ToggleInfoButtonClick() {
  VersusInfoPanel& panel = *Toggle::current->Owner().Get<VersusInfoPanel>();
  if (Toggle::current->Value()) {
    onOpened();
    return panel.Select();
  }
  const bool isLast =
      std::ranges::none_of(toggleButtons, [](const Ref<Toggle>& one) { return one->Value(); });
  panel.Deselect(isLast);
  if (isLast) onClosed();
}

void VersusInfoBar::CloseInfoPanels() {
  const auto open = std::ranges::find_if(toggleButtons, [](const Ref<Toggle>& one) { return one->Value(); });
  open == toggleButtons.end() ? onClosed() : (*open)->SetValue(false);
}
