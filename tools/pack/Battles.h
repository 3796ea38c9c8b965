#pragma once

#include "tools/pack/Data.h"

inline Json::Value Object(std::initializer_list<Json::Member> members = {}) {
  return Json::Value::Object(members);
}

// A battle as the files of chapters and events write it:
//
//   {"level": 1, "waves": [["skirl"], ["bramble"]], "boss": "bramble", "shard": "ashka", "room": "Left",
//    "first": ["shard_pell", 10], "conditions": {...}, "scroll": "NightTextScroll",
//    "opening": "scene_a", "ending": "scene_b", "homecoming": "scene_c"}
//
// The "room" is the vista of the arena that it is fought before; without one, any.
struct WrittenBattle {
  std::string id;
  std::string name;
  int32_t chapter;  // from 1
  Json::Value written;
  Json::Value rules;  // of the difficulty
  int32_t level;
};

// Its record, its loot and what else is known about it. What it does not say, its file does.
void AddBattle(DataTables& tables, const DataTables::File& file, const Json::Value& power,
               const WrittenBattle& battle);
