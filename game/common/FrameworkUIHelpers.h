#pragma once

#include "engine/objects/Object.h"

class LocalizationManager;

// Shows or hides a part of a screen that the layout may have left out.
inline void SetShown(const Ref<Component>& part, bool shown) {
  if (part) part->Owner().SetActive(shown);
}

// Small helpers for code that builds screens.
class FrameworkUIHelpers {
 public:
  // Makes a copy at the parent's position. If the parent is a widget, the copy is in front of it.
  static Ref<Object> InstantiateUIPrefabObject(const Object& prefab, const Ref<Component>& parent);
  // The same, but returns the copy's component of class T. The copy can also get a panel of its own.
  template <class T>
  static Ref<T> InstantiateUIPrefab(const Object& prefab, const Ref<Component>& parent, bool enforceUIPanel) {
    const Ref<Object> copy = InstantiateUIPrefabObject(prefab, parent);
    const Ref<T> component = copy->Get<T>();
    if (enforceUIPanel) EnforcePanel(*copy);
    return component;
  }

  static int32_t GetWidgetDepth(const Object& target);  // of the panel that draws it
  // Switches everything below the host on or off; with interactionOnly, only what reacts to touches.
  static void SetUIEnabledOnChildrenUnderRootObject(Object& host, bool value, bool interactionOnly);

  // These change a child, which they find by its path. If it is missing, they log a warning.
  static void SetText(const Ref<Object>& object, const std::string& childName, const std::string& text);
  static void SetSprite(const Ref<Object>& object, const std::string& childName,
                        const std::string& spriteName);

  static std::string LocalizePrice(const LocalizationManager& loc, int64_t value);  // 1,500 is "1.5K"

 private:
  static void EnforcePanel(Object& object);
};
