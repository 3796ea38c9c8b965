#include "game/ui/kit/popups/InfoPopupHub.h"

#include <charconv>

#include "engine/toolkit/Widget.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UICenterOnChild.h"

static const Json::Registered<InfoPopupHub> registered;

void InfoPopupHub::Describe(Type<InfoPopupHub>& type) {
  type.Base<UIElement>();
  type.Field("tabButtons", &InfoPopupHub::tabButtons);
  type.Field("activeTabImageName", &InfoPopupHub::activeTabImageName);
  type.Field("inactiveTabImageName", &InfoPopupHub::inactiveTabImageName);
  type.Field("centerImages", &InfoPopupHub::centerImages);
  type.Field("centerOnChildScript", &InfoPopupHub::centerOnChildScript);
  type.Operation("Begin", &InfoPopupHub::Begin);
}

void InfoPopupHub::OnEnter(int32_t, const std::any&) {
  Begin();
}

void InfoPopupHub::Begin() {
  centerOnChildScript->onCenter = {this, &InfoPopupHub::SnapToTab};
  SetupTabButtons();
  ShowTab(0);
}

void InfoPopupHub::SetupTabButtons() {
  for (size_t i = 0; i < tabButtons.size(); ++i) {
    if (!tabButtons[i]) {
      LoggingManager::LogError("PvInfoHub: (SetupTabButtons) Empty button");
      continue;
    }
    tabButtons[i]->onClick.Set({this, [this, i] { OnTabClicked(static_cast<int32_t>(i)); }});
  }
}

void InfoPopupHub::ShowTab(int32_t index) {
  if (centerImages.empty()) return;
  _currentTabIndex = std::clamp(index, 0, static_cast<int32_t>(centerImages.size()) - 1);
  centerOnChildScript->CenterOn(&centerImages.at(_currentTabIndex)->Owner());
  for (size_t i = 0; i < tabButtons.size(); ++i) {
    const bool isShown = static_cast<int32_t>(i) == _currentTabIndex;
    if (tabButtons[i]) tabButtons[i]->SetNormalSprite(isShown ? activeTabImageName : inactiveTabImageName);
  }
}

void InfoPopupHub::OnTabClicked(int32_t index) {
  if (index >= 0 && index < static_cast<int32_t>(tabButtons.size()) && index != _currentTabIndex)
    ShowTab(index);
}

// Called after the player has dragged the pages.
void InfoPopupHub::SnapToTab(Ref<Object> centeredObject) {
  if (!centeredObject) return;
  const std::string& name = centeredObject->Name();
  int32_t index = 0;
  const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), index);
  if (error == std::errc() && end == name.data() + name.size() && index != _currentTabIndex) ShowTab(index);
}

void InfoPopupHub::OnBack() {
  App().GetUIManager().Leave(PanelId, nullptr);
}
