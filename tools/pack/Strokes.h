#pragma once

#include "json/Value.h"

// What a battle sounds of besides notes: a score's "strokes", told in seconds and hertz.
//
//   {"sound": "rush", "at": 0.1, "lasts": 0.3, "rises": 0.12, "from": 400, "to": 2400, "level": 0.8}
//
// A stroke swells while it rises and dies away in the rest of its time, and its pitch glides. It is a
//   "tone"     a plain wave: falling, a thud      "rush"     breath around the pitch: a blade, wind
//   "steel"    struck metal                       "crackle"  grains around the pitch: fire, splinters
//   "buzz"     a rough, wavering wave
// Throws std::runtime_error when it cannot be played.
void AddStroke(std::vector<float>& samples, const Json::Value& stroke, int32_t rate);
