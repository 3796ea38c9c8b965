#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "game/ui/framework/tendrils/Tendril.h"

// One pop-up: waiting, shown, pushed aside by a more important one, or closed for good.
class PopupNode : public Tracked, public std::enable_shared_from_this<PopupNode> {
 public:
  using OnClosed = Action<PopupNode&>;

  PopupNode(std::string prefabId, PopupData data, int32_t layerIndex, int32_t importance, OnClosed onClosed);

  const std::string& Guid() const { return _guid; }
  const std::string& PrefabId() const { return _prefabId; }
  bool IsDead() const { return _isDead; }
  bool IsInstantiated() const { return _element != nullptr; }
  // A more important one compares as smaller.
  int CompareTo(const PopupNode& other) const {
    return (other._importance > _importance) - (other._importance < _importance);
  }

  void Present(UIManager& uiManager, const Ref<Tendril>& tendril, UIElementsManager& elementsManager);
  // Removes it from the screen. If that is for good, its close action runs, once.
  void Teardown(const Ref<UIElementsManager>& elementsManager, bool permadeath);
  void OnBack();

 private:
  void Instantiate(const Ref<UIManager>& uiManager, const Ref<Tendril>& tendril,
                   const Ref<UIElementsManager>& elementsManager, const Action<Ref<UIElement>>& onMade);

  std::string _guid;
  bool _isDead = false;
  std::string _prefabId;
  PopupData _data;
  int32_t _layerIndex;
  int32_t _importance;
  OnClosed _onClosed;
  Ref<UIElement> _element;
  std::string _elementControllerId;  // "" while it is not presented
};
