#include "tools/pack/Shots.h"

#include <sstream>

namespace {

using Json::Value;

struct Place {
  bool atActor = false;
  Vec3 offset = Vec3(0);
};

struct Key {
  float frame = 0;
  Place eye, aim;
  float fov = 0, roll = 0;
};
using Shot = std::vector<Key>;

std::istream& operator>>(std::istream& words, Place& place) {
  std::string anchor;
  words >> anchor >> place.offset.x >> place.offset.y >> place.offset.z;
  place.atActor = anchor == "actor";
  if (!place.atActor && anchor != "target") words.setstate(std::ios::failbit);
  return words;
}

Shot ReadShot(const Value& keys, const Cues& cues) {
  Shot shot;
  for (const Value written : keys.Elements()) {
    std::istringstream words(written.Text());
    std::string cue;
    Key key;
    if (!(words >> cue >> key.eye >> key.aim >> key.fov))
      throw std::runtime_error("a frame, two places and a lens are expected in \"" + written.Text() + "\"");
    words >> key.roll;
    key.frame = static_cast<float>(cues.FrameOf(cue));
    if (!shot.empty() && key.frame <= shot.back().frame)
      throw std::runtime_error("\"" + written.Text() + "\" does not come after the key before it");
    shot.push_back(key);
  }
  if (shot.size() < 2) throw std::runtime_error("a shot has a first key and a last");
  return shot;
}

Vec3 JoltAt(float frame, const Shooting& shooting) {
  constexpr float length = 9;
  Vec3 jolt(0);
  for (const int32_t blow : shooting.blows) {
    const float since = frame - static_cast<float>(blow);
    if (since < 0 || since > length) continue;
    const float strength = shooting.shake * (blow == shooting.blows.back() ? 1 : 0.4f) * (1 - since / length);
    jolt += Vec3(0.5f * std::sin(since * 1.3f), std::sin(since * 2.1f), 0) * strength;
  }
  return jolt;
}

class Flight {
 public:
  explicit Flight(const Shooting& shooting)
      : _shooting(shooting), _length(static_cast<float>(shooting.cues.FrameOf("end"))) {
    for (const char* curve : curves) _camera.SetItem(curve, Value::Array());
    _camera.SetItem("totalFrames", shooting.cues.FrameOf("end"));
  }

  // Adds a key for each frame. The last one comes just before the first key of the next shot.
  void Add(const Shot& shot) {
    constexpr float hair = 0.01f;
    if (shot.front().frame != _reached)
      throw std::runtime_error("a shot begins where the one before it ends");
    for (size_t next = 1; next < shot.size(); ++next) {
      for (float frame = shot[next - 1].frame; frame < shot[next].frame; ++frame)
        Sample(shot[next - 1], shot[next], frame);
    }
    _reached = shot.back().frame;
    Sample(shot[shot.size() - 2], shot.back(), _reached - hair);
  }

  Value Finish() const {
    if (_reached != _length) throw std::runtime_error("the last shot lasts until the \"end\"");
    return _camera;
  }

 private:
  static constexpr const char* curves[] = {"translateX",   "translateY",   "translateZ", "eulerRotateX",
                                           "eulerRotateY", "eulerRotateZ", "fov"};

  // The camera speeds up and slows down gently, but never stands still.
  void Sample(const Key& from, const Key& to, float frame) {
    const float evenly = InverseLerp(from.frame, to.frame, frame);
    const float t = Lerp(evenly, SmoothStep(0.0f, 1.0f, evenly), 0.7f);
    const auto at = [&](const Place& place) {
      return place.offset * _shooting.scale + (place.atActor ? _shooting.actorAt(frame) : Vec3(0));
    };
    const Vec3 eye = Lerp(at(from.eye), at(to.eye), t),
               view = Normalize(Lerp(at(from.aim), at(to.aim), t) - eye);
    _yaw += std::remainder(Degrees(std::atan2(view.x, view.z)) - _yaw, 360.0f);

    const Vec3 shaken = eye + LookRotation(view) * JoltAt(frame, _shooting);
    const float values[] = {shaken.x,
                            shaken.y,
                            shaken.z,
                            -Degrees(std::asin(view.y)),
                            _yaw,
                            Lerp(from.roll, to.roll, t),
                            Lerp(from.fov, to.fov, t)};
    for (size_t i = 0; i < std::size(curves); ++i)
      _camera[curves[i]].Append(Value::Array({frame / _length, values[i]}));
  }

  const Shooting& _shooting;
  const float _length;
  const Value _camera = Value::Object();
  float _reached = 0, _yaw = 0;
};

}  // namespace

Json::Value FlightOf(const Json::Value& shots, const Shooting& shooting) {
  Flight flight(shooting);
  for (const Value keys : shots.Elements()) flight.Add(ReadShot(keys, shooting.cues));
  return flight.Finish();
}
