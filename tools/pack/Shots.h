#pragma once

#include "engine/base/Math.h"
#include "tools/pack/Staging.h"

// A cinematic camera is written as a list of shots, with cuts between them. A shot is a list of keys: a
// frame, the camera's place, the place that it looks at, its angle of view and, if it leans, its roll.
//
//   [["start   actor 1.4 1.2 2.6   actor 0 1.3 0   32",   "swing   actor 1 1 2   actor 0 1.5 0   30 -4"],
//    ["swing   target 5 1 -2   target 0 1 -1   40",   "end   target 6 2 -1   target 0 1 -1   40"]]
//
// Places are in meters, from the actor's feet at that moment or from the middle of the targets: to the
// actor's right, up, and in the direction of the blow. The resting camera is on the right of an attacker and
// on the left of a defender. A cinematic should stay on that side, or players may confuse the two teams.
struct Shooting {
  Cues cues;
  std::function<Vec3(float frame)> actorAt;  // from the targets
  float scale = 1;                           // of all places, for a figure of another size
  std::vector<int32_t> blows;                // jolt the camera, the last one by `shake` meters
  float shake = 0;
};

// The fields of a ChoreographyCamera. Throws std::runtime_error if a key is wrong.
Json::Value FlightOf(const Json::Value& shots, const Shooting& shooting);
