#pragma once

#include "game/hub/BaseSkyholmRoomParams.h"

// Where the screens after a battle lead: back into the hub, to one of its rooms.
struct WaysOut {
  static bool AreOpen();  // during the tutorial there is only the way home

  static void ToHub();
  // An empty name stands for the hub itself.
  static void ToRoom(const std::string& roomName, RoomParams roomParams, bool unlockNewChapter);
  // Also works from within the hub.
  static void ToHeroes(const std::string& cutscene = "", bool unlockNewChapter = false);
};
