#pragma once

#include "server/Fights.h"

// The long table: every day the player meets a series of threats, which are as strong as the player's own
// heroes. Wounds last from one battle to the next. Each cleared threat pays a tier of rewards, and the player
// can buy a fresh start.
struct Survival {
  static Json::Value UserData(Call& call);  // in the client's format

  static void UpdateTeam(Call& call, const std::vector<std::string>& team);
  // Returns one of the client's result codes, and also the battle if the code is "Success".
  static Json::Value Start(Call& call, int32_t node);
  static Json::Value Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome);
  static void Reset(Call& call);
  static Json::Value Fallen();  // the status of a fallen hero or enemy
  // Tells the player, back at home, about a fight that was lost because it was never finished.
  static void TellOfDefeat(Call& call, const Json::Value& verdict);
};
