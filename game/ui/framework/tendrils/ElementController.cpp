#include "game/ui/framework/tendrils/ElementController.h"

#include "game/common/OstrelApp.h"

void ElementController::CreateElement(SingleUseCallback<> onCreated) {
  if (Created() || _tornDown) return onCreated.Invoke();
  const Ref<ElementController> self = this;
  _creation = std::make_unique<Creation>();
  _creation->onCreated = onCreated;
  _handlers.create({_creation.get(), [this, onCreated](Ref<UIElement> element) {
                      OnInstantiatedUIElement(element);
                      onCreated.Invoke();
                    }});
  if (self) UpdateShadow();  // a built-in layout is already in its layer
}

void ElementController::OnInstantiatedUIElement(const Ref<UIElement>& element) {
  _element = element;
  element->Owner().SetActive(_activeState);
  element->SetupByElementsManager(_resurrectionCount++);
  UpdateShadow();
  // Its depth is final only once its layer has placed it.
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) {
    Action<> update(this, &ElementController::UpdateShadow);
    app->CoroutineRunner().Start(OstrelApp::DoAfterFrames(1, update));
  }
}

void ElementController::UpdateShadow() {
  if (_element) _shadow = {_element->PanelId, _element->Depth(), _element->Flags};
}

void ElementController::DestroyElement() {
  const SingleUseCallback<> waiting = _creation ? _creation->onCreated : nullptr;
  _creation = nullptr;
  if (_element) {
    _activeState = _element->Owner().ActiveSelf();
    _handlers.destroy(std::exchange(_element, nullptr));
  }
  waiting.Invoke();
}

void ElementController::ReplaceData(const std::any& data) {
  _handlers.replaceData(data);
  if (!_creation) return;
  DestroyElement();
  CreateElement({});
}

void ElementController::Teardown(bool closed) {
  if (std::exchange(_tornDown, true)) return;
  DestroyElement();
  _handlers.tornDown(closed);
}
