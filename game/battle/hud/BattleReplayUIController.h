#pragma once

#include "game/ui/framework/UIElement.h"

// Lets the player leave a replay.
class BattleReplayUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "battle.replay";
  static void Describe(Type<BattleReplayUIController>& type);

  void OnExitReplayClicked();
};
