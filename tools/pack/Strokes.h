#pragma once

#include "json/Value.h"

// The sounds of a battle that are not notes: a score's "strokes", in seconds and hertz.
//
//   {"sound": "rush", "at": 0.1, "lasts": 0.3, "rises": 0.12, "from": 400, "to": 2400, "level": 0.8}
//
// A stroke gets louder while it "rises" and fades in the rest of its time, and its pitch glides. It is a
//   "tone"     a plain wave; a thud if it falls   "rush"     breath around the pitch: a blade, wind
//   "steel"    struck metal                       "crackle"  grains around the pitch: fire, splinters
//   "buzz"     a rough, wavering wave
// Throws std::runtime_error if it cannot be played.
void AddStroke(std::vector<float>& samples, const Json::Value& stroke, int32_t rate);
