#pragma once

#include "engine/base/Math.h"
#include "tools/pack/Staging.h"

// A cinematic camera is written as its shots, with a cut between each two. A shot is a list of keys: at which
// frame, where the camera stands, what it looks at, how wide it sees, and how far it leans, if it does.
//
//   [["start   actor 1.4 1.2 2.6   actor 0 1.3 0   32",   "swing   actor 1 1 2   actor 0 1.5 0   30 -4"],
//    ["swing   target 5 1 -2   target 0 1 -1   40",   "end   target 6 2 -1   target 0 1 -1   40"]]
//
// Places are meters from the feet of the actor, wherever it is just then, or from the middle of the targets:
// to the actor's right, up, and in the direction of the blow. For an attacker the resting camera stands on
// the right, for a defender on the left; a cinematic that stays on that side does not confuse who is where.
struct Shooting {
  Cues cues;
  std::function<Vec3(float frame)> actorAt;  // from the targets
  float scale = 1;                           // of all places, for a figure of another size
  std::vector<int32_t> blows;                // jolt the camera, the last one by `shake` meters
  float shake = 0;
};

// The fields of a ChoreographyCamera. Throws std::runtime_error for a key that does not read.
Json::Value FlightOf(const Json::Value& shots, const Shooting& shooting);
