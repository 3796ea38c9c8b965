#pragma once

#include "json/Value.h"

class Profile;

// How far the player has researched something. The game has nothing to research, so every level is 0,
// whatever the server sends.
class ResearchManager {
 public:
  explicit ResearchManager(const Profile& profile) : _profile(profile) {}

  void Load(const Json::Value& json);
  int32_t GetResearchLevel(std::string_view prototypeId) const;

 private:
  const Profile& _profile;
};
