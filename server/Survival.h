#pragma once

#include "server/Fights.h"

// The long table: every day there are threats of the player's own strength to be met one after the other,
// by heroes who keep their wounds. Each one that is cleared pays a tier of rewards; a new beginning can be
// bought.
struct Survival {
  static Json::Value UserData(Call& call);  // as the client reads it

  static void UpdateTeam(Call& call, const std::vector<std::string>& team);
  // Names one of the client's result codes, with the battle if it is "Success".
  static Json::Value Start(Call& call, int32_t node);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  static void Reset(Call& call);
  static Json::Value Fallen();  // the status of a hero or an enemy who is down
  // Of a fight that nobody has seen to its end the player hears at home.
  static void TellOfDefeat(Call& call, const Json::Value& verdict);
};
