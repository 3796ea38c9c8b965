#pragma once

#include "engine/content/FileSet.h"

// One of those whose shards the rich player begins with. Lists compare only these, so that somebody new in the
// company changes no test.
inline bool IsOldFriend(const std::string& hero) {
  static const std::string rich = ReadFile("content/server/players/rich.json").value();
  return rich.find("\"shard_" + hero + '"') != rich.npos;
}
