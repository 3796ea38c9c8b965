// The screen of the hub, and the ways back to it that every other screen offers.
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmScreen.h"
#include "game/hub/SkyholmState.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

Ref<SkyholmScreen> SkyholmScreen::Current() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return nullptr;
  UILayer& layer = app->GetUIManager().GetLayer(UILayerEnums::ZozErevTopBarLayer);
  const std::vector<Ref<SkyholmScreen>> open = layer.GetElementsByType<SkyholmScreen>();
  return open.empty() ? nullptr : open.front();
}

void UITopBarHub::OnOptionsClicked() {
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->OpenOptions();
}

void UITopBarHub::OnHomeButtonClicked() {
  OnHomePreFunction();
  SkyholmState::ReturnToSkyholmUI();
}

std::shared_ptr<Chain> FlowHelpers::CreateReturnToSkyholmChain(UIManager& uiManager,
                                                               const std::string& chainName,
                                                               Transition transition) {
  const Action<SingleUseCallback<>> goBack(
      &uiManager, [=, manager = &uiManager](SingleUseCallback<> onComplete) {
        manager->GoBackToUI(std::string(SkyholmScreen::UIKey), 0, false,
                            UITransitionManager::GetTransition(transition), std::move(onComplete));
      });
  const std::shared_ptr<Chain> chain = uiManager.GetFlowManager().CreateChain(chainName, nullptr);
  chain->ThenRunFunctions(std::vector{goBack});
  return chain;
}
