#pragma once

#include "json/Value.h"

class Profile;

// How far the player has researched something. Nothing in this world can be researched: everything stands at
// level 0, whatever the server sends.
class ResearchManager {
 public:
  explicit ResearchManager(const Profile& profile) : _profile(profile) {}

  void Load(const Json::Value& json);
  int32_t GetResearchLevel(std::string_view prototypeId) const;

 private:
  const Profile& _profile;
};
