#pragma once

#include "engine/content/FileSet.h"

// Whether the rich player starts with shards of this hero. Tests compare only these heroes in lists, so that
// a new hero in the game does not change any test.
inline bool IsOldFriend(const std::string& hero) {
  static const std::string rich = ReadFile("content/server/players/rich.json").value();
  return rich.find("\"shard_" + hero + '"') != rich.npos;
}
