#pragma once

#include "game/cellar/Fields.h"
#include "game/ui/framework/UIElement.h"

class UIButton;
class UICenterOnChild;
class Widget;

// Pages to read, side by side, each with a tab. Several features use this to explain themselves.
class InfoPopupHub : public UIElement {
 public:
  static void Describe(Type<InfoPopupHub>& type);

  void SetupTabButtons();
  void ShowTab(int32_t index);
  void OnTabClicked(int32_t index);
  int32_t CurrentTabIndex() const { return _currentTabIndex; }

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override;

 private:
  void Begin();  // on the first page
  void SnapToTab(Ref<Object> centeredObject);

  std::vector<Ref<UIButton>> tabButtons;
  SpriteId activeTabImageName, inactiveTabImageName;
  std::vector<Ref<Widget>> centerImages;  // the pages, named by their numbers
  Ref<UICenterOnChild> centerOnChildScript;
  int32_t _currentTabIndex = 0;
};
