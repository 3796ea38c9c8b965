#include "game/ui/framework/flow/FlowHelpers.h"

#include "game/common/OstrelApp.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

namespace {

using Step = Action<SingleUseCallback<>>;

std::shared_ptr<Chain> Create(UIManager& uiManager, const std::string& name, bool conditional) {
  const Ref<TendrilCollection> context = conditional ? uiManager.GetTendrilManager().Current() : nullptr;
  return uiManager.GetFlowManager().CreateChain(name, context);
}

}  // namespace

std::shared_ptr<Chain> FlowHelpers::CreateHandleUiUriChain(UIManager& uiManager, const std::string& chainName,
                                                           const std::string& uiUri,
                                                           bool conditionalOnCurrentTCBeingUnchanged) {
  const std::shared_ptr<Chain> chain = Create(uiManager, chainName, conditionalOnCurrentTCBeingUnchanged);
  const Step handle(&uiManager, [manager = &uiManager, uiUri](SingleUseCallback<> onComplete) {
    manager->HandleUiUrl(uiUri, std::move(onComplete));
  });
  chain->ThenRunFunctions(std::vector<Step>{Step(&PushInputBlocker)});
  chain->ThenRunFunctions(std::vector<Step>{handle});
  chain->ThenRunFunctions(std::vector<Step>{Step(&PopInputBlocker)});
  return chain;
}

std::shared_ptr<Chain> FlowHelpers::CreateGoToUiChain(UIManager& uiManager, const std::string& chainName,
                                                      const std::string& uiKey, const std::any& uiParam,
                                                      bool attemptUIHistoryRollback,
                                                      SingleUseCallback<> onComplete,
                                                      bool conditionalOnCurrentTCBeingUnchanged) {
  const Step go(&uiManager, [=, manager = &uiManager](SingleUseCallback<> onStepComplete) {
    const SingleUseCallback<> both = SingleUseCallback<>::Bundle({onStepComplete, onComplete});
    constexpr UILayerEnums layer = UILayerEnums::DefaultScreenLayer;
    const UITransition* transition = UITransitionManager::FadeOutInViaBlack();
    if (attemptUIHistoryRollback) {
      manager->GoBackToUIWithNewDataOrCreate(uiKey, uiParam, 0, layer, true, transition, both);
    } else {
      manager->Show(uiKey, uiParam, 0, layer, transition, both);
    }
  });
  const std::shared_ptr<Chain> chain = Create(uiManager, chainName, conditionalOnCurrentTCBeingUnchanged);
  chain->ThenRunFunctions(std::vector<Step>{go});
  return chain;
}

void FlowHelpers::PushInputBlocker(SingleUseCallback<> onComplete) {
  InputBlocker::PushBlock();
  onComplete.Invoke();
}

void FlowHelpers::PopInputBlocker(SingleUseCallback<> onComplete) {
  InputBlocker::PopBlock();
  onComplete.Invoke();
}
