#pragma once

#include "tools/pack/Data.h"

inline Json::Value Object(std::initializer_list<Json::Member> members = {}) {
  return Json::Value::Object(members);
}

// A battle in the format of the chapter and event files:
//
//   {"level": 1, "waves": [["skirl"], ["bramble"]], "boss": "bramble", "shard": "ashka", "room": "Left",
//    "first": ["shard_pell", 10], "conditions": {...}, "scroll": "NightTextScroll",
//    "opening": "scene_a", "ending": "scene_b", "homecoming": "scene_c"}
//
// "room" is the view of the arena behind the battle; without it, any view may be used.
struct WrittenBattle {
  std::string id;
  std::string name;
  int32_t chapter;  // from 1
  Json::Value written;
  Json::Value rules;  // of the difficulty
  int32_t level;
};

// Adds the battle's record, its loot and all the rest. What the battle leaves out is taken from its file.
void AddBattle(DataTables& tables, const DataTables::File& file, const Json::Value& power,
               const WrittenBattle& battle);
