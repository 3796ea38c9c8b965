#pragma once

#include "game/cellar/Event.h"

class EventManager;

// How fast the battle's time runs, for a camera that follows it by events.
struct BattleSpeed {
  float chosen = 1;    // by the player; 0 is a pause
  float modifier = 1;  // by a choreography

  float FrameTime() const;  // seconds of battle time in this frame
  void Hear(const IEvent& event);
  static void Listen(EventManager& events, IEventListener* listener);
  static void StopListening(EventManager& events, IEventListener* listener);
};
