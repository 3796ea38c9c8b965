#pragma once

#include "engine/base/Query.h"
#include "engine/objects/Object.h"

// What a tooltip shows about an item.
struct TooltipData {
  struct Stat {
    std::string name, value;
  };

  std::string title;
  Ref<Object> iconTemplate;  // copied as the icon, instead of one made by type and id
  std::string iconID;
  std::string iconType;  // "Currency", "Shard", "XPItem", "GearFragment", "Material", "Ability" ...
  std::string characterProtoId;
  int64_t amount = 0;
  int32_t level = 0;
  std::vector<std::string> text;  // a row for each that is not empty
  std::vector<Stat> stats;
  Query<std::string()> progressBarTextFunction;  // without it there is no bar
  Query<float()> progressBarValueFunction;
  std::string toolTipPrefabName;  // "" for the usual layout
};
