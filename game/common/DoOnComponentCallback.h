#pragma once

#include "engine/objects/Component.h"

// Lets code follow the life cycle of an object that it does not own.
class DoOnComponentCallback final : public Component {
 public:
  static void Describe(Type<DoOnComponentCallback>& type) { type.Base<Component>(); }

  Action<> onAwake, onStart, onEnable, onDisable, onDestroy;

  void OnCreated() override { onAwake(); }
  void OnFirstFrame() override { onStart(); }
  void OnSwitchedOn() override { onEnable(); }
  void OnSwitchedOff() override { onDisable(); }
  void OnDestroyed() override { onDestroy(); }
};
