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
  if (_awake) return onWoken.Invoke();
  // This function also counts as waiting, so that the manager is already awake when onWoken runs.
  const auto waiting = std::make_shared<ReferenceCounterAction>(nullptr, [onWoken] { onWoken.Invoke(); });
  waiting->Inc();
  // An element may open and close others as it enters.
  std::vector<std::shared_ptr<ElementController>> asked;
  const auto isNew = [&](const auto& controller) { return std::ranges::count(asked, controller) == 0; };
  for (auto next = _controllers.begin(); next != _controllers.end();
       next = std::ranges::find_if(_controllers, isNew)) {
    asked.push_back(*next);
    waiting->Inc();
    asked.back()->CreateElement([waiting] { waiting->Dec(); });
  }
  _awake = true;
  waiting->Dec();
}

void UIElementsManager::Hibernate() {
  if (!std::exchange(_awake, false)) return;
  const std::vector<std::shared_ptr<ElementController>> now = _controllers;
  for (const std::shared_ptr<ElementController>& controller : now) controller->DestroyElement();
}

void UIElementsManager::Teardown() {
  const std::vector<std::shared_ptr<ElementController>> now = _controllers;
  for (const std::shared_ptr<ElementController>& controller : now) controller->Teardown(false);
  _controllers.clear();
}
