#pragma once

#include "engine/base/Math.h"
#include "engine/content/Asset.h"

// Where an object is, relative to its parent.
struct Pose {
  Vec3 position = Vec3(0);
  Quat rotation = Quat(1, 0, 0, 0);
  Vec3 scale = Vec3(1);

  static Pose Between(const Pose& a, const Pose& b, float t);
};

// A movement of some objects, with 30 poses a second. Their paths start at the object that plays it.
class Clip final : public Asset {
 public:
  static constexpr float Rate = 30;

  // A list has one entry if the value never changes, and none if the clip does not set it.
  struct Track {
    std::string path;
    std::vector<Vec3> positions;
    std::vector<Quat> rotations;
    std::vector<Vec3> scales;
  };
  // Calls an operation of the playing object's components, with the text if there is one.
  struct Event {
    float time = 0;
    std::string operation, text;
  };

  float length = 1;  // seconds
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  // Changes only the parts of the pose that the track sets.
  void Sample(const Track& track, float time, Pose& pose) const;

  std::string Save() const;
  static std::unique_ptr<Clip> Load(std::string_view bytes);  // throws std::runtime_error when damaged
  // A clip written by hand, with a few keys and smooth movement between them:
  //   {"length": 1, "loops": true, "tracks": {"Door": {"rotation": [[0, 0, 0, 0], [1, 0, 90, 0]]}},
  //    "events": [[0.5, "PlaySound", "creak"]]}
  static std::unique_ptr<Clip> Read(const Json::Value& file);
};
