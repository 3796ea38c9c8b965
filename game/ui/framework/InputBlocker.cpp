#include "game/ui/framework/InputBlocker.h"

#include "game/app/OstrelApp.h"
#include "game/common/SingleUseCallback.h"
#include "game/ui/framework/UIManager.h"

namespace {

Ref<Object> blocker;

ReferenceCounterAction& Blocks(Action<> onFirst, Action<> onLast) {
  static ReferenceCounterAction blocks(std::move(onFirst), std::move(onLast));
  return blocks;
}

}  // namespace

void InputBlocker::PushBlock() {
  Blocks(&InstantiateBlocker, &DestroyBlocker).Inc();
}
void InputBlocker::PopBlock() {
  Blocks(&InstantiateBlocker, &DestroyBlocker).Dec();
}
void InputBlocker::ClearBlock() {
  Blocks(&InstantiateBlocker, &DestroyBlocker).Clear();
}
int32_t InputBlocker::Count() {
  return Blocks(&InstantiateBlocker, &DestroyBlocker).Count();
}
bool InputBlocker::Active() {
  return blocker != nullptr;
}

void InputBlocker::InstantiateBlocker() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || Active()) return;
  app->GetEventManager().TriggerEvent(InputBlockerInstantiatedMessage);
  blocker = app->GetUIManager().AppendToLayer(UILayerEnums::BlockInputLayer, "input.blocker");
}

void InputBlocker::DestroyBlocker() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !Active()) return;
  app->GetUIManager().RemoveFromLayer(UILayerEnums::BlockInputLayer, std::exchange(blocker, nullptr));
  app->GetEventManager().TriggerEvent(InputBlockerDestroyedMessage);
}
