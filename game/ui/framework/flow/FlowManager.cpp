#include "game/ui/framework/flow/FlowManager.h"

#include "game/common/OstrelApp.h"
#include "game/shell/GameStateManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

std::shared_ptr<Chain> FlowManager::CreateChain(const std::string& name, ChainPriority priority) {
  return std::make_shared<Chain>(name, priority, Chain::OnChain(this, &FlowManager::OnCommitChain));
}

std::shared_ptr<Chain> FlowManager::CreateChain(const std::string& name,
                                                const Ref<TendrilCollection>& context,
                                                ChainPriority priority) {
  std::shared_ptr<Chain> chain = CreateChain(name, priority);
  if (context)
    chain->AddExecutionConditions({ConditionFactory::TendrilCollectionIdIs(_uiManager, context->Id())});
  return chain;
}

void FlowManager::OnCommitChain(Chain& chain) {
  _pendingChains.Enqueue(chain.shared_from_this());
  OnUpdate();
}

void FlowManager::OnUpdate() {
  while (_alive && !_executingChain && !_pendingChains.Empty()) {
    const std::shared_ptr<Chain> next = _pendingChains.Dequeue();
    _executingChain = next;
    const Action<> onCompleted(this, &FlowManager::OnCompletedExecutingChain);
    if (!next->Begin(onCompleted)) _executingChain = nullptr;
  }
  if (const std::shared_ptr<Chain> chain = _executingChain; _alive && chain) chain->OnUpdate();
}

void FlowManager::OnCompletedExecutingChain() {
  _executingChain = nullptr;
  OnUpdate();
}

void FlowManager::Teardown() {
  _alive = false;
  while (!_pendingChains.Empty()) _pendingChains.Dequeue()->Teardown();
  if (const std::shared_ptr<Chain> chain = std::exchange(_executingChain, nullptr)) chain->Teardown();
}

Chain::Condition ConditionFactory::TendrilCollectionIdIs(const Ref<UIManager>& uiManager,
                                                         const std::optional<std::string>& id) {
  return [uiManager, id] {
    return uiManager && uiManager->GetTendrilManager().CurrentTendrilCollectionId() == id;
  };
}

Chain::Condition ConditionFactory::GameStateIsNamed(const std::string& stateName) {
  return [stateName] {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    const Ref<IGameState> state = app ? app->GetGameStateManager().GetCurrentState() : nullptr;
    return state && state->Name() == stateName;
  };
}
