#include "game/ui/framework/InputBlocker.h"

#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static Ref<Object> blocker;

ReferenceCounterAction& InputBlocker::Blocks() {
  static ReferenceCounterAction blocks(&InstantiateBlocker, &DestroyBlocker);
  return blocks;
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
