#pragma once

#include "game/hub/SkyholmRoom.h"

// A room whose feature has not moved in yet: the player may walk in, read what it is for, and look around.
// later: each room's own kind in its place
class QuietSkyholmRoom : public SkyholmRoom {
 public:
  static void Describe(Type<QuietSkyholmRoom>& type);

  std::string DescriptionId() const;

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;
};
