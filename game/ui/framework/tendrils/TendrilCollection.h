#pragma once

#include "game/ui/framework/tendrils/Tendril.h"

// One entry of the navigation history: tendrils that are shown and hidden together.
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

  // Visits all tendrils of exactly this class, in the order in which they were made. If a visit returns true,
  // it is the last one.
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

  // The collection was made for the screen with the same id, not by a feature for its overlays.
  void MarkAsScreensOwn() { _isScreensOwn = true; }
  bool ScreensHaveGone() const;
  bool IsHeldByOverlays() const { return !_isScreensOwn && !Empty(); }  // such as a battle's bars
  // Its screen could not be made, or has left pop-ups behind. Once those are closed, the manager removes the
  // collection.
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

  // Closes this many elements in the order of priority. Overlays between them also close, but do not count.
  int32_t PopElements(int32_t n);
  // True if it has found an element that passes the test. That element stays open.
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
