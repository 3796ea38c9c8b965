#pragma once

#include "game/ui/framework/UIElement.h"

// The way out of a replay.
class BattleReplayUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "battle.replay";
  static void Describe(Type<BattleReplayUIController>& type);

  void OnExitReplayClicked();
};
