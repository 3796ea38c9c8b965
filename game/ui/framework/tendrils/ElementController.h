#pragma once

#include "game/cellar/SingleUseCallback.h"
#include "game/ui/framework/UIElement.h"

// What is remembered of an element while it has no scene object.
struct ElementShadowData {
  std::string PanelId;
  int32_t Depth = 0;
  int32_t Flags = 0;
};

// The permanent record of one element. Its scene object may be destroyed and made again any number of times.
class ElementController : public Tracked {
 public:
  struct Handlers {
    // Starts making the element, and passes it to the action as soon as it exists.
    // If the action's owner is gone by then, the element is no longer wanted.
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

  // Calls back when the element exists, cannot be made, or is no longer wanted.
  void CreateElement(SingleUseCallback<> onCreated);
  void DestroyElement();
  // Replaces the element with a new one that has this data. If it is asleep, it gets the data when it wakes
  // up.
  void ReplaceData(const std::any& data);
  void Teardown(bool closed);
  void Close() { Teardown(true); }

 private:
  // One instance of the element, from the request until its destruction. Loading its bundle may take a while.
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
