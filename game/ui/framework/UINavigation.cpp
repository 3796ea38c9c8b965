// The queue for all changes of screens, and the navigation that uses it.

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "game/cellar/Guid.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"

namespace {

// Logs what screens and callers throw, so that neither the queue nor a fade to black gets stuck.
bool RunsThrough(const Action<>& step) {
  try {
    step();
    return true;
  } catch (...) {
    Log::CurrentException("a change of the screens");
    return false;
  }
}

// Loads the large pictures of the next screen while a fade hides everything.
void ReadAhead(const std::map<std::string, std::string>& layouts, const std::string& panelId) {
  const auto layout = layouts.find(panelId);
  if (layout != layouts.end())
    Resources::Load<Template>(std::string(UIManager::UIPath) + "/" + layout->second);
}

// What was requested before a change of scene must not replace the loading screen.
bool IsChangingScene() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app && app->GetNextTransition() && !app->GetNextTransition()->NextSceneID.empty();
}

}  // namespace

void UIManager::OnUpdate() {
  Pump();
  if (_tendrilManager) _tendrilManager->OnUpdate();
  if (_flowManager) _flowManager->OnUpdate();
  if (_popupManager) _popupManager->OnUpdate();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const bool busy = IsTransitioning || (app && app->IsBusyConnecting());
  if (_inputDispatcher && !busy) _inputDispatcher->OnUpdate();
  if (_popupManager) MakeRoomForPopups();  // last, because the back key may have closed one
}

void UIManager::Pump() {
  if (_currentAction && _currentAction->FellSilent()) _currentAction = nullptr;
  while (_app && !IsPumpBlocked() && !_currentAction && !_queue.empty()) {
    const auto action = _currentAction = std::make_shared<UIAction>(std::move(_queue.front()));
    _queue.pop_front();
    const Action<> end(this, [this, action] {
      if (_currentAction == action) _currentAction = nullptr;
    });
    if (!*action || !RunsThrough([&] { (*action)(end); })) end();
  }
}

std::string UIManager::BlockPump() {
  _pumpBlockageTokens.push_back(NewGuid());
  return _pumpBlockageTokens.back();
}

std::string UIManager::UnblockPump(const std::string& token) {
  return std::erase(_pumpBlockageTokens, token) > 0 ? "" : token;
}

void UIManager::TransitionUI(const UITransition* transition, SwitchUI switchUIHandler,
                             SingleUseCallback<> onComplete) {
  QueueUIAction([=, this](Action<> onCompleteExecution) {
    TransitionNow(transition, switchUIHandler, onComplete, onCompleteExecution);
  });
}

void UIManager::TransitionNow(const UITransition* transition, const SwitchUI& switchUIHandler,
                              const SingleUseCallback<>& onComplete, const Action<>& onCompleteExecution) {
  IsTransitioning = true;
  const Action<> finish(this, [=, this] {
    IsTransitioning = false;
    if (transition) InputBlocker::PopBlock();
    RunsThrough([&] { onComplete.Invoke(); });
    onCompleteExecution();
  });
  const SingleUseCallback<> onSwitched =
      transition ? Action<>(this, [=] { transition->TransitionIn(finish); }) : finish;
  const Action<> switchUI(this, [=] {
    if (!switchUIHandler || !RunsThrough([&] { switchUIHandler(onSwitched); })) onSwitched.Invoke();
  });

  if (!transition) return switchUI();
  InputBlocker::PushBlock();
  transition->TransitionOut(switchUI);
}

// --- showing

void UIManager::ShowNow(const std::string& panelId, const std::any& param, int32_t legacyShowFlags,
                        LayerIndex layer, int32_t tendrilFlags, Action<> onClosed,
                        SingleUseCallback<> onShown) {
  Ref<TendrilCollection> current = _tendrilManager->Current();
  const bool overlay = legacyShowFlags & static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay);
  if (IsChangingScene() && !overlay && layer != LayerIndex(UILayerEnums::LoadingPopupLayer))
    return onShown.Invoke();
  // If an overlay comes first, as in the story's first battle, its collection is not that of a screen. When
  // the overlay closes, other overlays stay there.
  if (!current && overlay) {
    current = &_tendrilManager->PushTendrilCollection("overlays");
  } else if (!current || (!overlay && current->Id() != panelId)) {
    current = &_tendrilManager->PushTendrilCollection(panelId);
  }
  // The first report ends the switch, whatever it says: even a screen that cannot be made must not block the
  // queue.
  const UIScreenTendril::OnLifecycle onLifecycle(
      [onShown](UIScreenTendril::LifecycleStatus, int32_t) { onShown.Invoke(); });
  current->GetTendril<UIScreenTendril>("Main").Open(panelId, param, layer, std::move(onClosed), tendrilFlags,
                                                    onLifecycle);
}

void UIManager::Show(const std::string& panelId, const std::any& param, int32_t legacyShowFlags,
                     LayerIndex layer, const UITransition* transition, SingleUseCallback<> onComplete,
                     int32_t tendrilFlags, Action<> onClosed) {
  if (transition) ReadAhead(_layouts, panelId);
  TransitionUI(
      transition,
      [=, this](SingleUseCallback<> onSwitched) {
        ShowNow(panelId, param, legacyShowFlags, layer, tendrilFlags, onClosed, onSwitched);
      },
      std::move(onComplete));
}

// --- going back

void UIManager::Leave(const std::string& panelId, const UITransition* transition,
                      SingleUseCallback<> onLeft) {
  if (!_tendrilManager->ExistUIElementWithPrefabId(panelId) || IsLeaving(panelId)) return;
  _leaving.push_back(panelId);
  const SwitchUI goBack = [=, this](SingleUseCallback<> onSwitched) {
    std::erase(_leaving, panelId);
    _tendrilManager->GoBackTo(panelId, 1, true);
    onSwitched.Invoke();
  };
  QueueUIAction([=, this](Action<> onComplete) {
    if (_tendrilManager->ExistUIElementWithPrefabId(panelId))
      return TransitionNow(transition, goBack, onLeft, onComplete);
    std::erase(_leaving, panelId);  // something else has already closed it
    onComplete();
  });
}

void UIManager::GoBackBy(int32_t n, const UITransition* transition, SingleUseCallback<> onComplete,
                         bool stopAtTCBoundary) {
  TransitionUI(
      transition,
      [=, this](SingleUseCallback<> onSwitched) {
        _tendrilManager->GoBackBy(n, stopAtTCBoundary);
        onSwitched.Invoke();
      },
      std::move(onComplete));
}

void UIManager::GoBackToUI(const std::string& panelId, int32_t extraPops, bool doNothingIfUIDoesNotExist,
                           const UITransition* transition, SingleUseCallback<> onComplete) {
  TransitionUI(
      transition,
      [=, this](SingleUseCallback<> onSwitched) {
        _tendrilManager->GoBackTo(panelId, extraPops, doNothingIfUIDoesNotExist);
        onSwitched.Invoke();
      },
      std::move(onComplete));
}

void UIManager::GoBackToUIWithNewData(const std::string& panelId, const std::any& newParam,
                                      bool doNothingIfUIDoesNotExist, const UITransition* transition,
                                      SingleUseCallback<> onComplete) {
  TransitionUI(
      transition,
      [=, this](SingleUseCallback<> onSwitched) {
        const bool replaced =
            newParam.has_value() && _tendrilManager->ReplaceDataForLastUIElement(panelId, newParam);
        _tendrilManager->GoBackTo(panelId, 0, !replaced && doNothingIfUIDoesNotExist);
        onSwitched.Invoke();
      },
      std::move(onComplete));
}

void UIManager::GoBackToUIWithNewDataOrCreate(const std::string& panelId, const std::any& newParam,
                                              int32_t legacyShowFlagsIfCreated, LayerIndex layerIfCreated,
                                              bool doNothingIfUIDoesNotExist, const UITransition* transition,
                                              SingleUseCallback<> onComplete, int32_t tendrilFlagsIfCreated) {
  if (transition) ReadAhead(_layouts, panelId);
  TransitionUI(
      transition,
      [=, this](SingleUseCallback<> onSwitched) {
        if (IsChangingScene()) return onSwitched.Invoke();
        const bool replaced =
            newParam.has_value() && _tendrilManager->ReplaceDataForLastUIElement(panelId, newParam);
        const auto showUnlessMet = [=, this](bool met) {
          if (met) return onSwitched.Invoke();
          ShowNow(panelId, newParam, legacyShowFlagsIfCreated, layerIfCreated, tendrilFlagsIfCreated, {},
                  onSwitched);
        };
        _tendrilManager->GoBackTo(panelId, 0, !replaced && doNothingIfUIDoesNotExist, showUnlessMet);
      },
      std::move(onComplete));
}

void UIManager::KillLastUI(const std::string& panelId, Action<> onCompleteUIKill) {
  QueueUIAction([=, this](Action<> onComplete) {
    RunsThrough([&] {
      _tendrilManager->CloseLastUIElement(panelId);
      onCompleteUIKill();
    });
    onComplete();
  });
}

void UIManager::SetNewDataForLastUI(const std::string& panelId, const std::any& newParam) {
  _tendrilManager->ReplaceDataForLastUIElement(panelId, newParam);
}

std::optional<std::string> UIManager::PeekAtStackPanel(int32_t priorityOffset) const {
  const std::shared_ptr<ElementController> controller =
      _tendrilManager->PriorityPeekAtCurrentTendril(priorityOffset);
  return controller && controller->Element() ? std::optional(controller->Element()->PanelId) : std::nullopt;
}
