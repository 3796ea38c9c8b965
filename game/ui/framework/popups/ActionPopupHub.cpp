#include "game/ui/framework/popups/ActionPopupHub.h"

#include "engine/objects/References.h"
#include "engine/physics/BoxCollider.h"

static const Json::Registered<ActionPopupHub> registered;

void ActionPopupHub::Describe(Type<ActionPopupHub>& type) {
  type.Base<PopupBehaviour>();
  type.Field("shimmCollider", &ActionPopupHub::shimmCollider);
}

void ActionPopupHub::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  if (const auto callback = std::dynamic_pointer_cast<CallbackActionPopupData>(shown)) {
    shimmCollider->SetEnabled(callback->blockInput);
    execute = {this, [this, callback] { callback->actionCallback(*this); }};
  } else if (const auto routine = Expect<CoroutineActionPopupData>(shown)) {
    shimmCollider->SetEnabled(routine->blockInput);
    execute = {this, [this, routine] { Start(RunAction(routine)); }};
  }
}

void ActionPopupHub::OnFirstFrame() {
  std::exchange(execute, nullptr)();
}

Routine ActionPopupHub::RunAction(std::shared_ptr<CoroutineActionPopupData> data) {
  co_await data->actionCoroutine(*this);
  if (data->autoCloseAtEnd) Close();
}
