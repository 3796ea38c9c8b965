#pragma once

#include "game/cellar/SingleUseCallback.h"
#include "game/ui/framework/UIElement.h"

// What is known of an element while it has no scene object.
struct ElementShadowData {
  std::string PanelId;
  int32_t Depth = 0;
  int32_t Flags = 0;
};

// The lasting record of one element: its scene object may go and come back any number of times.
class ElementController : public Tracked {
 public:
  struct Handlers {
    // Starts making the element; the action wants it as soon as it exists.
    // An action that has fallen silent meanwhile wants it no more.
    std::function<void(Action<Ref<UIElement>>)> create;
    std::function<void(const Ref<UIElement>&)> destroy;
    std::function<void(const std::any&)> replaceData;
    std::function<void(bool closed)> tornDown;
  };

  ElementController(std::string id, int32_t layerIndex, Handlers handlers)
      : _id(std::move(id)), _layerIndex(layerIndex), _handlers(std::move(handlers)) {}

  const std::string& Id() const { return _id; }
  int32_t LayerIndex() const { return _layerIndex; }
  const ElementShadowData& Shadow() const { return _shadow; }
  bool Created() const { return _element != nullptr; }
  Ref<UIElement> Element() const { return _element; }

  // Tells when the element exists, or cannot, or is no longer waited for.
  void CreateElement(SingleUseCallback<> onCreated);
  void DestroyElement();
  // The element is made anew with the data; one that sleeps gets them when it wakes.
  void ReplaceData(const std::any& data);
  void Teardown(bool closed);
  void Close() { Teardown(true); }

 private:
  // One making of the element, from the request to its destruction. A bundle may take its time.
  struct Creation : Tracked {
    SingleUseCallback<> onCreated;
  };

  void OnInstantiatedUIElement(const Ref<UIElement>& element);
  void UpdateShadow();

  std::string _id;
  int32_t _layerIndex;
  Handlers _handlers;
  ElementShadowData _shadow;
  std::unique_ptr<Creation> _creation;
  Ref<UIElement> _element;
  bool _activeState = true;
  int32_t _resurrectionCount = 0;
  bool _tornDown = false;
};
