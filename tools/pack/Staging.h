#pragma once

#include "json/Value.h"
#include "tools/pack/Timing.h"

// Describes in a few words how a move is shown. The packer makes the timeline from them, and takes the times
// from the marks of the figure's own clips:
//
//   "Staging": {"manner": "heavy blow", "hit": "fx_hit_cut_heavy"}
//
// A manner is a staging in data/rules/staging.json, and may have a manner itself. The words beside a manner
// replace the manner's own, and null removes one.
//
//   act       the state that the figure plays. Its marks are the blows; the damage shows at the last one.
//   way       "dash" or "leap" to the target first, or "lunge" there between the frames "from" and "to" of
//             the act, which are written like those of a camera; afterwards the figure hops home
//   reach     how far from the target it stops, if not at its weapon's length
//   faces     false: it does not turn to its targets
//   recoil    it is thrown back by this many meters, and recovers
//   flight    frames from a blow to its arrival
//   lands     false: shows no damage
//   react     what the targets play at the last arrival; at earlier ones they flinch
//   shake     of the camera at the last arrival, in meters
//   hold      this many frames from there on are played in slow motion
//   appears, vanishes    the frame at which the figure does so
//   lasts     the frame at which the next move may begin
//   camera    the shots of a cinematic (Shots.h). The figure begins at "distance" from its targets. With
//             "follows", it stands in the middle of the arena, and the camera's places count from there.
//
// Effects are files in assets/Effects/Battle. Write one name, or a list, under the word for where and when:
//
//   rise      on the figure, at the start       gather    on its weapon, at the start
//   swing     on its weapon, as it begins to    flash     on its weapon, at each blow
//   missile   to each target, at each blow      hit       on each target's chest, at each arrival
//   omen      under each target, 12 frames before the last arrival
//   under     under each target, and            self      under the figure, at the last arrival
//
// Effects that the rules call "tinted" take the figure's accent color.
class Staging {
 public:
  struct Player {
    std::function<Timing(std::string_view state)> timingOf;
    std::string accent;  // empty for stagings that all figures share
  };
  struct Made {
    Json::Value timeline;
    Json::Value camera;  // null without a cinematic
  };

  // The timeline refers to the camera by `cameraPath`. Throws std::runtime_error for unknown words.
  static Made Make(const Json::Value& staging, const Json::Value& rules, const Player& player,
                   const std::string& cameraPath);

  static constexpr std::string_view CommonFolder = "Choreography/common/";
};

// Frames by name, with an optional number of frames after or before them: "start", "swing-4", "blow" (the
// last), "first", "hit+10", "end".
class Cues {
 public:
  std::map<std::string, int32_t, std::less<>> frames;

  int32_t FrameOf(std::string_view cue) const;  // throws std::runtime_error
};
