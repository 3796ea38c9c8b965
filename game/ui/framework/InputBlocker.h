#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/SingleUseCallback.h"

// Catches every tap below the busy overlay, for as long as any code holds a block.
class InputBlocker {
 public:
  static constexpr EventName<> InputBlockerInstantiatedMessage{"InputBlockerInstantiated"};
  static constexpr EventName<> InputBlockerDestroyedMessage{"InputBlockerDestroyed"};

  static void PushBlock() { Blocks().Inc(); }
  static void PopBlock() { Blocks().Dec(); }
  static void ClearBlock() { Blocks().Clear(); }
  static int32_t Count() { return Blocks().Count(); }
  static bool Active();  // the blocking element exists

 private:
  static ReferenceCounterAction& Blocks();
  static void InstantiateBlocker();
  static void DestroyBlocker();
};
