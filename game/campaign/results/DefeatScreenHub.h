#pragma once

#include "game/battle/results/RewardsV2UIController.h"

// The screen after a defeat: what might help, and the ways on. If a rule kept the enemies unharmed until the
// end, it explains that this was the reason.
class DefeatScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.defeat";
  static void Describe(Type<DefeatScreenHub>& type);

 private:
  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override;

  Ref<Label> reason;
  Ref<Object> aim;  // advice on whom to attack
};
