#pragma once

#include "server/Fights.h"

// The battles on the campaign maps.
struct Road {
  static Json::Value Start(Call& call);  // the result of the action
  // Uses up one of the day's attempts. This happens when the first wave appears, however the battle ends.
  static void UseAttempt(const Call& call, const Json::Value& battle);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  // Wins a battle again without a fight, if the player has won it without a loss before.
  static Json::Value Sweep(Call& call, int32_t times);
};
