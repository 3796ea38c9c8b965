// The ways home that every screen offers.
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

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
        manager->GoBackToUI(std::string(SkyholmUIController::UIKey), 0, false,
                            UITransitionManager::GetTransition(transition), std::move(onComplete));
      });
  const std::shared_ptr<Chain> chain = uiManager.GetFlowManager().CreateChain(chainName, nullptr);
  chain->ThenRunFunctions(std::vector{goBack});
  return chain;
}
