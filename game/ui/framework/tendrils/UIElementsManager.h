#pragma once

#include "game/ui/framework/tendrils/TargetPrioritizer.h"

// The elements of one collection, from all its tendrils. While it is asleep, they have no scene objects.
class UIElementsManager : public Tracked {
 public:
  explicit UIElementsManager(TargetPrioritizerType type) : _prioritizer(type) {}

  // Makes the element at once if awake. `handlers.tornDown` runs once, when the controller is removed.
  void AddController(const std::string& id, int32_t layerIndex, ElementController::Handlers handlers);
  void RemoveController(const std::string& id);

  int32_t Count() const { return static_cast<int32_t>(_controllers.size()); }
  std::shared_ptr<ElementController> GetElementByPriorityOffset(int32_t offset) {
    return _prioritizer.GetElementByPriorityOffset(offset);
  }
  bool HasElementWithId(const std::string& panelId) const;

  void Wake(SingleUseCallback<> onWoken);  // runs once every element exists again
  void Hibernate();
  void Teardown();

 private:
  void Forget(const std::string& id);

  std::vector<std::shared_ptr<ElementController>> _controllers;
  TargetPrioritizer _prioritizer;
  bool _awake = true;
};
