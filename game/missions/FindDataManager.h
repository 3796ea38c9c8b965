#pragma once

#include "json/Standard.h"

// So many of an item at a rank are what the player is after.
struct SearchingForData {
  std::string ProtoId;
  int32_t Amount = 0;
  int32_t Rank = 0;
};

// What the player is looking for. The screens of rewards say when some of it has been found.
// later: where things are to be found; Find begins a search, and the hub's return ends it
class FindDataManager {
 public:
  std::optional<SearchingForData> CurrentProtoIdSearchingFor;
};
