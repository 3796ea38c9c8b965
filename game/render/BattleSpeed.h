#pragma once

#include "game/cellar/Listening.h"

// How fast the battle's time runs, updated by events.
struct BattleSpeed {
  float chosen = 1;    // by the player; 0 is a pause
  float modifier = 1;  // by a choreography

  float FrameTime() const;                              // seconds of battle time in this frame
  void Follow(EventManager& events, Listening& heard);  // until `heard` ends
};
