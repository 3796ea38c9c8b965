#include "game/devtools/ToolScreen.h"

#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"

void ToolScreen::Describe(Type<ToolScreen>& type) {
  type.Base<UIElement>();
  type.Operation("OnHomeClicked", &ToolScreen::OnHomeClicked);
}

void ToolScreen::OnEnter(int32_t, const std::any&) {
  OstrelApp::Instance()->GetUIManager().GetInputDispatcher().RegisterReceiver(this);
}

void ToolScreen::OnExit(int32_t) {
  OstrelApp::Instance()->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void ToolScreen::OnHomeClicked() {
  OstrelApp::Instance()->SwitchToState(std::string(SkyholmState::StateKey));
}
