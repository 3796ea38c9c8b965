#include "game/ui/framework/InputDispatcher.h"

#include "engine/input/Input.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

InputDispatcher::InputDispatcher(UIManager& uiManager) : _uiManager(&uiManager) {}

void InputDispatcher::RegisterReceiver(IInputReceiver* receiver) {
  if (std::ranges::find(_receivers, receiver, &Ref<IInputReceiver>::Get) != _receivers.end()) return;
  const auto lower = std::ranges::find_if(_receivers, [&](const Ref<IInputReceiver>& other) {
    return other && other->InputReceiverPriority() < receiver->InputReceiverPriority();
  });
  _receivers.emplace(lower, receiver);
}

void InputDispatcher::UnregisterReceiver(IInputReceiver* receiver) {
  std::erase_if(_receivers, [&](const Ref<IInputReceiver>& other) { return !other || other == receiver; });
}

Ref<IInputReceiver> InputDispatcher::Head() const {
  const auto first = std::ranges::find_if(_receivers, [](const auto& receiver) { return bool(receiver); });
  return first == _receivers.end() ? nullptr : *first;
}

void InputDispatcher::OnUpdate() {
  if (!_uiManager || IsBlocked() || !Head() || !Input::WentDown(Key::Escape)) return;
  ChainInput(InputType::BackKey, {this, &InputDispatcher::OnDispatchBackKey}, ChainPriority::BackKey);
}

void InputDispatcher::ChainInput(InputType, Action<> dispatch, ChainPriority chainPriority) {
  if (std::exchange(_backKeyPending, true)) return;
  const std::shared_ptr<Chain> chain =
      _uiManager->GetFlowManager().CreateChain("Dispatch Input <color=white>BackKey</color>",
                                               _uiManager->GetTendrilManager().Current(), chainPriority);
  chain->AddStateChangedCallback({this, [this](Chain& changed, Chain::State) {
                                    if (changed.Processed()) _backKeyPending = false;
                                  }});
  chain->ThenRunFunctions({dispatch});
  chain->Commit();
}

void InputDispatcher::OnDispatchBackKey() {
  if (const Ref<IInputReceiver> head = Head()) head->OnProcessInput(InputType::BackKey);
}

void InputDispatcher::Teardown() {
  _uiManager = nullptr;
  _receivers.clear();
}
