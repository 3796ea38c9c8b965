#pragma once

#include "json/Standard.h"

class IProfile;
class Profile;

// How far a hero is from the next rank. One who is not owned stands at rank 0: there they bring the hero into
// the company.
struct HeroShards {
  int32_t held = 0;    // by the player, whoever's hero it is
  int32_t needed = 0;  // 0 at the last rank

  static HeroShards Of(std::string_view characterProtoID, IProfile& shown, Profile& player);
  static bool CanUnlock(std::string_view characterProtoID, IProfile& shown, Profile& player);
  bool AreEnough() const { return needed > 0 && held >= needed; }
};
