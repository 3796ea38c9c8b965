#pragma once

#include "engine/base/Math.h"
#include "json/Value.h"

// The parts of a pose, each with its word in an act. Turns are in degrees. Places are in percent of the
// limb's length, so that one pose fits every build.
enum class Channel {
  Turn,       // "turn": of the whole figure, around its hips; only in the air
  Air,        // "air": where the whole figure is, in centimetres
  Hips,       // "hips": from their place above straight legs
  Waist,      // "waist": the turn of the hips
  Spine,      // "spine": the turn of the chest, in addition to the waist's
  Head,       // "head"
  Right,      // "right": the wrist, from its shoulder
  RightGrip,  // "rgrip": unturned, a weapon points forward with its edge down
  Left,       // "left"
  LeftGrip,   // "lgrip"
  Join,       // "join", two numbers: how firmly the left hand holds the right one's weapon, and where
  RightFoot,  // "rfoot": from the point below its hip
  RightToes,  // "rtoes": the foot's turn; it rolls over its tip or its heel
  LeftFoot,   // "lfoot"
  LeftToes,   // "ltoes"
  Wings,      // "wings", two numbers: opened and raised
  Draw,       // "draw", one number: how far a bow's string follows the right hand
  Wind,       // "wind", two numbers: how far it blows cloth and hair back, and up
  Down,       // "down", one number: how far the hips have sunk to where the back lies on the ground
  Lids,       // "lids", one number: how far the eyes are closed; they also blink by themselves
  Gaze,       // "gaze", two numbers: how far they look aside and up; they also look about by themselves
  Count,
};

struct Stance {
  std::array<Vec3, static_cast<size_t>(Channel::Count)> channels{};

  Vec3& operator[](Channel channel) { return channels[static_cast<size_t>(channel)]; }
  Vec3 operator[](Channel channel) const { return channels[static_cast<size_t>(channel)]; }
};

// A movement from pose to pose. Feet step to their new places, hands move in arcs, and a blow does not slow
// down before it lands. While a figure holds a pose, it sinks a little further into it.
class Act {
 public:
  struct Key {
    int32_t frame = 0;
    Stance stance;
    bool swings = false, lands = false;
  };

  std::vector<Key> keys;  // the first at frame 0
  bool loops = false;

  int32_t Frames() const { return keys.back().frame; }
  Stance At(int32_t frame) const;
};

// The poses and acts of a figure. content/acts/ has a file for all figures, and one for each manner of
// fighting, which may be "like" another; a figure's own file may add more. The most specific file counts.
//
//   {"poses": {"lunge": "hips 0 -16 22 lfoot -5 0 44"},
//    "acts": {"Light": ["7> coil right 50 20 -10", "10! lunge +spine 5 0 0", "17", "28 stand"]}}
//
// A line of an act begins with a frame, 30 per second, with ">" where the swing begins and "!" where a blow
// lands. The rest changes the pose of the line before: it names a pose, or a channel and its numbers; "+"
// adds them to the old ones. "stand" is the plain pose "stance". An act begins with it unless it has a frame
// 0. A line with only a frame holds the pose, and "again" closes a loop.
class Repertoire {
 public:
  explicit Repertoire(std::vector<Json::Value> nearestFirst) : _books(std::move(nearestFirst)) {}

  Act Read(const std::string& name) const;  // throws std::runtime_error, which names the line

 private:
  Json::Value Find(const char* section, const std::string& name) const;
  Act::Key ReadKey(const std::string& line, Act& act) const;
  void Change(Stance& stance, std::istream& words, int32_t depth) const;

  std::vector<Json::Value> _books;
};

// The repertoire for a figure's description. `read` returns a file of the content.
Repertoire RepertoireOf(const Json::Value& figure,
                        const std::function<Json::Value(const std::string&)>& read);
