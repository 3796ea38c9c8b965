#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

// While a battle stands still. It offers to call the heroes home, which gives the battle up.
class BattlePauseHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "battle.pause";
  static void Describe(Type<BattlePauseHub>& type);

  static std::string Show(Action<> onClosed);  // gives the pop-up's id
  void OnRecall();
};
