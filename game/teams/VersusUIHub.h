#pragma once

#include "game/teams/VersusScreenParams.h"

// The screen before every battle, on which the player picks a team.
class VersusUIHub {
 public:
  static constexpr std::string_view UIKey = "versus";

  // For a battle of the story or of a live event.
  static VersusScreenParams GenerateParams(const std::string& scriptedBattleId);
  static void Show(const VersusScreenParams& params);
};
