#include "game/devtools/ToolScreen.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"

void ToolScreen::Describe(Type<ToolScreen>& type) {
  type.Base<UIElement>();
  type.Operation("OnHomeClicked", &ToolScreen::OnHomeClicked);
}

void ToolScreen::OnEnter(int32_t, const std::any&) {
  App().GetUIManager().GetInputDispatcher().RegisterReceiver(this);
}

void ToolScreen::OnExit(int32_t) {
  App().GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void ToolScreen::OnHomeClicked() {
  App().SwitchToState(std::string(SkyholmState::StateKey));
}
