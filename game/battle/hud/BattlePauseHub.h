#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

// The pop-up of a paused battle. It offers to call the heroes home, which gives up the battle.
class BattlePauseHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "battle.pause";
  static void Describe(Type<BattlePauseHub>& type);

  static std::string Show(Action<> onClosed);  // returns the pop-up's id
  void OnRecall();
};
