#pragma once

#include "game/ui/framework/tendrils/UIElementsManager.h"
#include "json/Enum.h"

class TendrilCollection;
class UIManager;

JSON_ENUM(TendrilFlag, None = 0,
          NoBackKey = 4,         // the back key skips it
          NoNavigation = 20,     // also, its collection is removed when nothing else is left in it
          NeuterBackKey = 32,    // the back key does nothing while it is the topmost one
          Transitory = 64,       // does not come back after its collection has slept
          PreferBundled = 128);  // its layout is taken from a bundle when one has it

namespace TendrilFlags {
inline bool AllSet(int32_t flags, TendrilFlag flag) {
  return (flags & static_cast<int32_t>(flag)) == static_cast<int32_t>(flag);
}
inline bool NoneSet(int32_t flags, TendrilFlag flag) {
  return (flags & static_cast<int32_t>(flag)) == 0;
}
inline bool AnyUnset(int32_t flags, TendrilFlag flag) {
  return !AllSet(flags, flag);
}
}  // namespace TendrilFlags

// A group of elements inside a collection.
class Tendril : public Tracked {
 public:
  const std::string& Id() const { return _id; }
  Ref<TendrilCollection> HostCollection() const { return _collection; }
  bool IsActive() const { return _isActive; }
  bool Empty() const { return Count() < 1; }
  bool NavigableEmpty() const { return NavigableCount() < 1; }

  virtual int32_t NavigableCount() const { return Count(); }
  virtual int32_t Count() const = 0;
  virtual void Setup(const std::string& tendrilId, Ref<TendrilCollection> collection, UIManager& uiManager,
                     UIElementsManager& elementsManager);
  virtual void OnUpdate() {}
  virtual void OnBack() {}
  virtual void Teardown();
  virtual bool HasElementWithId(const std::string& panelId) const = 0;

 protected:
  Ref<UIManager> _uiManager;
  Ref<UIElementsManager> _elementsManager;

 private:
  std::string _id;
  Ref<TendrilCollection> _collection;
  bool _isActive = false;
};
