#include "game/ui/framework/tendrils/UIElementsManager.h"

void UIElementsManager::AddController(const std::string& id, int32_t layerIndex,
                                      ElementController::Handlers handlers) {
  const Ref<UIElementsManager> self = this;
  handlers.tornDown = [self, id, removed = std::move(handlers.tornDown)](bool closed) {
    if (self) self->Forget(id);
    removed(closed);
  };
  auto controller = std::make_shared<ElementController>(id, layerIndex, std::move(handlers));
  _prioritizer.Add(controller);
  _controllers.push_back(controller);
  if (_awake) controller->CreateElement({});
}

void UIElementsManager::Forget(const std::string& id) {
  const auto place =
      std::ranges::find(_controllers, id, [](const auto& controller) { return controller->Id(); });
  if (place == _controllers.end()) return;
  _prioritizer.Remove(**place);
  _controllers.erase(place);
}

void UIElementsManager::RemoveController(const std::string& id) {
  const auto place =
      std::ranges::find(_controllers, id, [](const auto& controller) { return controller->Id(); });
  if (id.empty() || place == _controllers.end()) return;
  const std::shared_ptr<ElementController> controller = *place;
  controller->Teardown(false);
}

bool UIElementsManager::HasElementWithId(const std::string& panelId) const {
  return std::ranges::any_of(_controllers,
                             [&](const auto& controller) { return controller->Shadow().PanelId == panelId; });
}

void UIElementsManager::Wake(SingleUseCallback<> onWoken) {
  if (_awake || _controllers.empty()) {
    _awake = true;
    return onWoken.Invoke();
  }
  // An element may open others as it enters: they are made by this walk too.
  auto left = std::make_shared<size_t>(_controllers.size());
  for (size_t i = 0; i < _controllers.size(); ++i) {
    const std::shared_ptr<ElementController> controller = _controllers[i];
    controller->CreateElement([left, onWoken] {
      if (*left > 0 && --*left == 0) onWoken.Invoke();
    });
    if (i < _controllers.size() && _controllers[i] != controller) --i;  // it could not be made and has left
  }
  _awake = true;
}

void UIElementsManager::Hibernate() {
  if (!_awake) return;
  const std::vector<std::shared_ptr<ElementController>> now = _controllers;
  for (const std::shared_ptr<ElementController>& controller : now) controller->DestroyElement();
  _awake = false;
}

void UIElementsManager::Teardown() {
  const std::vector<std::shared_ptr<ElementController>> now = _controllers;
  for (const std::shared_ptr<ElementController>& controller : now) controller->Teardown(false);
  _controllers.clear();
}
