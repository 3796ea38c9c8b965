#pragma once

#include "engine/base/Math.h"
#include "json/Value.h"

// What a pose is told by, with its word in an act. Turns are degrees. Places are percent of the limb's
// length, so that one pose fits every build.
enum class Channel {
  Turn,       // "turn": of the whole figure, around its hips; only in the air
  Air,        // "air": where the whole figure is, in centimetres
  Hips,       // "hips": from where they are on straight legs
  Waist,      // "waist": the turn of the hips
  Spine,      // "spine": the turn of the chest, added to that
  Head,       // "head"
  Right,      // "right": the wrist, from its shoulder
  RightGrip,  // "rgrip": unturned, a weapon points forward with its edge down
  Left,       // "left"
  LeftGrip,   // "lgrip"
  Join,       // "join", two numbers: how firmly the left hand holds the right one's weapon, and where
  RightFoot,  // "rfoot": from below its hip
  RightToes,  // "rtoes": the foot's turn; it rolls over its tip or its heel
  LeftFoot,   // "lfoot"
  LeftToes,   // "ltoes"
  Wings,      // "wings", two numbers: opened and raised
  Draw,       // "draw", one number: how far a bow's string follows the right hand
  Wind,       // "wind", two numbers: what blows cloth and hair back, and up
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

// A movement from pose to pose. A foot that changes its place steps there, hands go in arcs, a blow comes
// without braking, and who holds a pose sinks a little further into it.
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

// What somebody can act. content/acts/ has a file for all, and one for each manner of fighting, which may be
// "like" another; a figure's own file may add to them. The nearest one that knows a name holds.
//
//   {"poses": {"lunge": "hips 0 -16 22 lfoot -5 0 44"},
//    "acts": {"Light": ["7> coil right 50 20 -10", "10! lunge +spine 5 0 0", "17", "28 stand"]}}
//
// A line of an act is a frame, 30 a second, with ">" where the swing begins and "!" where a blow lands. What
// follows changes the pose of the line before: a pose's name, or a channel and its numbers, which "+" adds.
// "stand" is the pose "stance" and nothing else, and how an act begins unless it has a frame 0. A line of
// nothing holds, and "again" closes a loop.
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

// Of a figure's description. `read` gives a file of the content.
Repertoire RepertoireOf(const Json::Value& figure,
                        const std::function<Json::Value(const std::string&)>& read);
