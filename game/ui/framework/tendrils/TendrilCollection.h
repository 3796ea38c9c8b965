#pragma once

#include "game/ui/framework/tendrils/Tendril.h"

// One entry of the navigation history: tendrils that come and go together.
class TendrilCollection : public Tracked {
 public:
  TendrilCollection(std::string id, UIManager& uiManager, TargetPrioritizerType prioritizer);

  const std::string& Id() const { return _id; }
  bool IsAwake() const { return _isAwake; }

  // The tendril of that id, made on first use.
  template <class T>
  T& GetTendril(const std::string& tendrilId) {
    for (const std::unique_ptr<Tendril>& tendril : _tendrils) {
      if (tendril->Id() == tendrilId) return dynamic_cast<T&>(*tendril);
    }
    auto made = std::make_unique<T>();
    T& tendril = *made;
    _tendrils.push_back(std::move(made));
    tendril.Setup(tendrilId, this, *_uiManager, *_elementsManager);
    return tendril;
  }

  // All tendrils of exactly that class, in the order in which they were made; a visit that returns true ends
  // it.
  template <class T, class F>
  void Foreach(F&& visit) const {
    for (size_t i = 0; i < _tendrils.size(); ++i) {
      if (!IsExactly<T>(*_tendrils[i])) continue;
      if constexpr (std::is_same_v<std::invoke_result_t<F, T&>, bool>) {
        if (visit(static_cast<T&>(*_tendrils[i]))) return;
      } else {
        visit(static_cast<T&>(*_tendrils[i]));
      }
    }
  }
  template <class T>
  int32_t CountForTendrilsOfType() const {
    int32_t count = 0;
    Foreach<T>([&](T& tendril) { count += tendril.Count(); });
    return count;
  }

  int32_t Count() const;
  bool Empty() const;
  bool NavigableEmpty() const;
  bool HasElementWithId(const std::string& panelId) const;

  // It is there for the screen of its own id, unlike one that a feature has pushed for its overlays.
  void MarkAsScreensOwn() { _isScreensOwn = true; }
  bool ScreensHaveGone() const;
  bool IsHeldByOverlays() const { return !_isScreensOwn && !Empty(); }  // a battle's bars, say
  // Its screen could not be made, or has left pop-ups behind. Once they are closed, the manager takes it
  // away.
  void MarkAsDeadEnd() { _isDeadEnd = true; }
  bool IsDeadEnd() const { return _isDeadEnd && NavigableEmpty(); }

  bool OnBack();
  void OnUpdate();
  void Wake(SingleUseCallback<> onWoken);
  void Hibernate();
  void Teardown();

  std::shared_ptr<ElementController> GetElementByPriorityOffset(int32_t offset) const {
    return _elementsManager->GetElementByPriorityOffset(offset);
  }
  // The first in the order of priority with that UI key, or null.
  std::shared_ptr<ElementController> FindLastUIElement(const std::string& panelId) const;

  // Closes elements from the first in priority on. Overlays go with them and do not count.
  int32_t PopElements(int32_t n);
  // True when it has met an element that passes the test, which stays.
  bool PopElementsUntil(const std::function<bool(const ElementShadowData&)>& untilFunc);

 private:
  std::string _id;
  Ref<UIManager> _uiManager;
  bool _isAwake = true;
  bool _isScreensOwn = false, _isDeadEnd = false;
  bool _hadPopups = false;  // at the last update
  std::vector<std::unique_ptr<Tendril>> _tendrils;
  std::unique_ptr<UIElementsManager> _elementsManager;
};
