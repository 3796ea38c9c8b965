#pragma once

#include "game/battle/results/RewardsV2UIController.h"

// Comforts the player after a defeat: what might help, and the ways on. Where a rule has kept the enemies
// from harm to the end, that was the reason, and it says so.
class DefeatScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.defeat";
  static void Describe(Type<DefeatScreenHub>& type);

 private:
  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override;

  Ref<Label> reason;
  Ref<Object> aim;  // the advice on whom to strike
};
