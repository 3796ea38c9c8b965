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
  _callback = std::dynamic_pointer_cast<CallbackActionPopupData>(shown);
  if (!_callback) _routine = Expect<CoroutineActionPopupData>(shown);
  shimmCollider->SetEnabled(_callback ? _callback->blockInput : _routine && _routine->blockInput);
}

void ActionPopupHub::OnFirstFrame() {
  try {
    if (_callback) _callback->actionCallback(*this);
    if (_routine) Start(RunAction());
  } catch (...) {
    Close();
    throw;
  }
}

void ActionPopupHub::OnFrame() {
  const bool hasOwner = _callback ? bool(_callback->actionCallback) : _routine && _routine->actionCoroutine;
  if (!hasOwner) Close();
}

Routine ActionPopupHub::RunAction() {
  co_await _routine->actionCoroutine(*this);
  if (_routine->autoCloseAtEnd) Close();
}
