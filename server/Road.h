#pragma once

#include "server/Fights.h"

// The battles of the campaigns, on their maps.
struct Road {
  static Json::Value Start(Call& call);  // the result of the action
  // One of the day's attempts is gone once the first wave stands there, however it ends.
  static void UseAttempt(const Call& call, const Json::Value& battle);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  // What was won without a loss can be won again without a fight.
  static Json::Value Sweep(Call& call, int32_t times);
};
