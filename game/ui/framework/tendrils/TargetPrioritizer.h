#pragma once

#include "game/ui/framework/tendrils/ElementController.h"

enum class TargetPrioritizerType : int32_t { Depth = 0, Naive = 1 };

// Orders the elements of one manager for the back key, for going back and for look-ups: offset 0 comes first.
class TargetPrioritizer {
 public:
  explicit TargetPrioritizer(TargetPrioritizerType type) : _type(type) {}

  void Add(std::shared_ptr<ElementController> element) { _elements.push_back(std::move(element)); }
  void Remove(const ElementController& element) {
    const auto place = std::ranges::find(_elements, &element, &std::shared_ptr<ElementController>::get);
    if (place != _elements.end()) _elements.erase(place);
  }
  std::shared_ptr<ElementController> GetElementByPriorityOffset(int32_t offset) {
    Reprioritize();
    const auto count = static_cast<int32_t>(_elements.size());
    return offset < 0 || offset >= count ? nullptr : _elements[count - 1 - offset];
  }

 private:
  // By depth, the topmost element comes first; otherwise the one that was added last. This sorts every time,
  // because an element gets its depth only when it is made. There are never more than a few.
  void Reprioritize() {
    if (_type == TargetPrioritizerType::Naive) return;
    std::ranges::stable_sort(_elements, {}, [](const auto& element) { return element->Shadow().Depth; });
  }

  TargetPrioritizerType _type;
  std::vector<std::shared_ptr<ElementController>> _elements;
};
