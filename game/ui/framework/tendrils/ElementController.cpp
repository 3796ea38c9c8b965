#include "game/ui/framework/tendrils/ElementController.h"

#include "game/app/OstrelApp.h"

void ElementController::CreateElement(SingleUseCallback<> onCreated) {
  if (Created() || _tornDown) return onCreated.Invoke();
  _handlers.create({this, [this, onCreated](Ref<UIElement> element) {
                      if (element) OnInstantiatedUIElement(element);
                      onCreated.Invoke();
                    }});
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
  if (!_element) return;
  _activeState = _element->Owner().ActiveSelf();
  _handlers.destroy(std::exchange(_element, nullptr));
}

void ElementController::ReplaceData(const std::any& data) {
  _handlers.replaceData(data);
  if (!Created()) return;
  DestroyElement();
  CreateElement({});
}

void ElementController::Teardown(bool closed) {
  if (std::exchange(_tornDown, true)) return;
  DestroyElement();
  _handlers.tornDown(closed);
}
