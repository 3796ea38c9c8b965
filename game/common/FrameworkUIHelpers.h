#pragma once

#include "engine/objects/Object.h"

class LocalizationManager;

// For a part of a screen that its layout may leave out.
inline void SetShown(const Ref<Component>& part, bool shown) {
  if (part) part->Owner().SetActive(shown);
}

// Small services for code that puts screens together.
class FrameworkUIHelpers {
 public:
  // A copy that lies in its parent's place, and above it when that is a widget.
  static Ref<Object> InstantiateUIPrefabObject(const Object& prefab, const Ref<Component>& parent);
  // The same, and its component of that class; with a panel of its own if asked for.
  template <class T>
  static Ref<T> InstantiateUIPrefab(const Object& prefab, const Ref<Component>& parent, bool enforceUIPanel) {
    const Ref<Object> copy = InstantiateUIPrefabObject(prefab, parent);
    const Ref<T> component = copy->Get<T>();
    if (enforceUIPanel) EnforcePanel(*copy);
    return component;
  }

  static int32_t GetWidgetDepth(const Object& target);  // of the panel that draws it
  // Everything below the host; without its looks only what can be touched.
  static void SetUIEnabledOnChildrenUnderRootObject(Object& host, bool value, bool interactionOnly);

  // Of a child by its path. What is missing is a warning.
  static void SetText(const Ref<Object>& object, const std::string& childName, const std::string& text);
  static void SetSprite(const Ref<Object>& object, const std::string& childName,
                        const std::string& spriteName);

  static std::string LocalizePrice(const LocalizationManager& loc, int64_t value);  // 1,500 is "1.5K"

 private:
  static void EnforcePanel(Object& object);
};
