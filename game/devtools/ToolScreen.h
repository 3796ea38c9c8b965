#pragma once

#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/UIManager.h"

// The screen of a developers' tool. Its home button and the back key return to the hub.
class ToolScreen : public UIElement, public IInputReceiver {
 public:
  static void Describe(Type<ToolScreen>& type);

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnHomeClicked(); }
  void OnHomeClicked();

  // Above any screens of the hub that are still inactive below.
  int32_t InputReceiverPriority() const override {
    return static_cast<int32_t>(InputProcessorPriority::FTUE);
  }
  void OnProcessInput(InputType) override { OnHomeClicked(); }
};
