#include "game/ui/framework/UILayer.h"

#include "engine/base/Log.h"
#include "engine/toolkit/Panel.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

namespace {

// The screen closes even if its OnExit throws.
void Exit(const Object& object, int32_t direction, bool terminating) {
  const Ref<UIElement> element = object.Get<UIElement>();
  if (!element) return;
  Guarded([&] { element->InvokeOnExit(direction, terminating); },
          [&] { return "the way out of the screen " + object.Name(); });
}

}  // namespace

void UILayer::AddElement(const Ref<Object>& object, int32_t direction, int32_t layerIndex,
                         const std::any& param) {
  _objects.push_back(object);
  const Ref<UIElement> element = object->Get<UIElement>();
  if (element) element->InvokeOnEnterWithLayer(direction, param, layerIndex);
  if (!object) return;  // a screen may close itself as it enters
  OffsetDepth(*object, object->Get<PopupBehaviour>() ? DepthAboveOthers(*object) : _minDepth, _maxDepth);
  if (!element) return;
  element->SetLayerDepth(_minDepth);
  element->OnEntered();
}

// Two queues can each show a pop-up on the same layer. The first must not show through the second.
int32_t UILayer::DepthAboveOthers(const Object& added) const {
  int32_t depth = _minDepth;
  for (const Ref<Object>& other : _objects) {
    if (!other || other == &added) continue;
    for (const Ref<Panel>& panel : other->GetAllInTree<Panel>(true))
      depth = std::max(depth, panel->Depth() + 1);
  }
  return depth;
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
  Exit(*object, direction, terminating);
  if (!object) return true;
  object->SetActive(false);
  Object::Destroy(object);
  return true;
}

void UILayer::DismissAll(int32_t direction) {
  while (!_objects.empty()) {
    const Ref<Object> top = _objects.back();
    if (top) {
      Exit(*top, direction, false);
      Object::Destroy(top);
    }
    std::erase(_objects, top);
  }
}
