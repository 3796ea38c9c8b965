#include "game/ui/framework/UILayer.h"

#include "engine/toolkit/Panel.h"
#include "game/app/LoggingManager.h"
#include "game/ui/framework/UIElement.h"

void UILayer::AddElement(const Ref<Object>& object, int32_t direction, int32_t layerIndex,
                         const std::any& param) {
  _objects.push_back(object);
  const Ref<UIElement> element = object->Get<UIElement>();
  if (element) element->InvokeOnEnterWithLayer(direction, param, layerIndex);
  if (!object) return;  // a screen may close itself as it enters
  OffsetDepth(*object, _minDepth, _maxDepth);
  if (!element) return;
  element->SetLayerDepth(_minDepth);
  element->OnEntered();
}

void UILayer::OffsetDepth(Object& object, int32_t minDepth, int32_t maxDepth) {
  for (const Ref<Panel>& panel : object.GetAllInTree<Panel>(true)) {
    panel->SetDepth(std::clamp(panel->Depth() + minDepth, minDepth, maxDepth - 1));
  }
}

bool UILayer::DismissElement(const Ref<Object>& object, int32_t direction, bool terminating) {
  const auto place = std::ranges::find(_objects, object);
  if (!object) {
    LoggingManager::LogWarning("Dismissing Null Element!");
    if (place != _objects.end()) _objects.erase(place);
    return false;
  }
  if (place == _objects.end()) return false;
  _objects.erase(place);
  if (const Ref<UIElement> element = object->Get<UIElement>()) element->InvokeOnExit(direction, terminating);
  if (!object) return true;
  object->SetActive(false);
  Object::Destroy(object);
  return true;
}

void UILayer::DismissAll(int32_t direction) {
  while (!_objects.empty()) {
    const Ref<Object> top = _objects.back();
    if (top) {
      if (const Ref<UIElement> element = top->Get<UIElement>()) element->InvokeOnExit(direction, false);
      Object::Destroy(top);
    }
    std::erase(_objects, top);
  }
}
