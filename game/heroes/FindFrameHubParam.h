#pragma once

#include "game/ui/framework/flow/Screens.h"

// Opens the screen that tells where a shard or a material can be found (missions/find/):
//
//   FindFrameHubParam{.findType = "Shard", .findId = shard, .findAmount = 30, .findCharId = hero}.Show();
struct FindFrameHubParam {
  static constexpr const char* UIKey = "find.ui";

  std::string findType;  // "Shard" or "Material"
  std::string findId;
  int32_t findRank = 1;    // of a material
  int32_t findAmount = 1;  // how many are needed in all
  std::string findCharId;  // the prototype of the hero who needs it
  int32_t findScrollIndex = -1;
  int32_t findMissingAmount = 0;
  bool showGameItemBuyButton = false;

  void Show() const;
  Screens::Arguments ToQuery() const;
  static FindFrameHubParam FromQuery(const Json::Value& query);
};
