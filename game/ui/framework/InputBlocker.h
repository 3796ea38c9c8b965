#pragma once

#include "game/app/Event.h"

// Catches every tap below the busy overlay for as long as anybody holds a block.
class InputBlocker {
 public:
  static constexpr EventName<> InputBlockerInstantiatedMessage{"InputBlockerInstantiated"};
  static constexpr EventName<> InputBlockerDestroyedMessage{"InputBlockerDestroyed"};

  static void PushBlock();
  static void PopBlock();
  static void ClearBlock();
  static bool Active();  // the element that blocks is there
  static int32_t Count();

 private:
  static void InstantiateBlocker();
  static void DestroyBlocker();
};
