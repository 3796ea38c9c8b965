#pragma once

#include "engine/base/Tracked.h"

class ImportantFTUEUIController;
class Object;

// What the tutorial's first battle teaches, one thing per turn: to tap an enemy, to mind its class, to hold a
// move. Each function does nothing if it is not its turn, and in all other battles.
class FirstBattleHints final : public Tracked {
 public:
  void PointAtTarget(Object& performer, Object& touchArea);
  void OnTargetChosen();

  static void PointAtMove(Object& button);
  static void OnMoveHeld();

 private:
  void HideMessage();

  Ref<ImportantFTUEUIController> _message;
};
