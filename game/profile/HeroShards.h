#pragma once

#include "json/Standard.h"

class IProfile;
class Profile;

// How far a hero is from the next rank. Heroes who are not owned are at rank 0, and the next rank unlocks
// them.
struct HeroShards {
  int32_t held = 0;    // by the player, even if the hero is somebody else's
  int32_t needed = 0;  // 0 at the last rank

  static HeroShards Of(std::string_view characterProtoID, IProfile& shown, Profile& player);
  static bool CanUnlock(std::string_view characterProtoID, IProfile& shown, Profile& player);
  bool AreEnough() const { return needed > 0 && held >= needed; }
};
