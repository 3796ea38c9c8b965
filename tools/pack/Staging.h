#pragma once

#include "json/Value.h"
#include "tools/pack/Timing.h"

// How a move is shown, said in a few words beside it; the pack makes the timeline, timed by the marks of the
// figure's own clips:
//
//   "Staging": {"manner": "heavy blow", "hit": "fx_hit_cut_heavy"}
//
// A manner is a staging of data/rules/staging.json, and may have a manner itself; what is said beside it
// holds against it, and null takes a word back.
//
//   act       the state that the figure plays. Its marks are the blows; the damage shows at the last one.
//   way       "dash" or "leap" to the target first, or "lunge" there between the frames "from" and "to" of
//   the
//             act, which count as a camera's do; and a hop home afterwards
//   reach     how far from the target it stops, if not at its weapon's length
//   faces     false: it does not turn to its targets
//   recoil    it is thrown back so many meters, and recovers
//   flight    frames from a blow to its arrival
//   lands     false: shows no damage
//   react     what the targets play at the last arrival; at earlier ones they flinch
//   shake     of the camera at the last arrival, in meters
//   hold      so many frames are played in slow motion from there on
//   appears, vanishes    the frame at which the figure does
//   lasts     the frame at which the next move may begin
//   camera    the shots of a cinematic (Shots.h). The figure begins at "distance" from its targets, or, with
//             "follows", the camera counts from the figure, which stands in the middle of the arena.
//
// Effects are named by their files in assets/Effects/Battle, one or a list, under the word for where and
// when:
//
//   rise      on the figure, at the start       gather    on its weapon, at the start
//   swing     on its weapon, as it begins to    flash     on its weapon, at each blow
//   missile   to each target, at each blow      hit       on each target's chest, at each arrival
//   omen      under each target, 12 frames before the last arrival
//   under     under each target, and            self      under the figure, at the last arrival
//
// They take the figure's accent, if the rules call them "tinted".
class Staging {
 public:
  struct Player {
    std::function<Timing(std::string_view state)> timingOf;
    std::string accent;  // none for what everybody plays
  };
  struct Made {
    Json::Value timeline;
    Json::Value camera;  // null without a cinematic
  };

  // The camera is known to the timeline by that path. Throws std::runtime_error for what it does not know.
  static Made Make(const Json::Value& staging, const Json::Value& rules, const Player& player,
                   const std::string& cameraPath);

  static constexpr std::string_view CommonFolder = "Choreography/common/";
};

// Frames by name, with so many more or fewer: "start", "swing-4", "blow" (the last), "first", "hit+10",
// "end".
class Cues {
 public:
  std::map<std::string, int32_t, std::less<>> frames;

  int32_t FrameOf(std::string_view cue) const;  // throws std::runtime_error
};
