#pragma once

#include "engine/base/Curve.h"
#include "engine/drawing/Renderer.h"

// A range of numbers, all equally likely.
struct Span {
  float low = 1, high = 1;

  Span() = default;
  Span(float both) : low(both), high(both) {}
  Span(float low, float high) : low(low), high(high) {}
  float Pick() const;
  bool operator==(const Span&) const = default;
};

// In layouts one number, or [low, high].
template <>
struct Json::FieldOf<Span> : Json::PlainField<Span> {
  static void Read(Span& field, const Value& value, Reading& reading);
  static Value Write(Span field) { return Value::Array({field.low, field.high}); }
};

// Where particles begin: in or on a ball, on a disk or its rim (both around the up axis), or in a box.
JSON_ENUM(EmitterShape, Ball, Shell, Disk, Ring, Box);
// In which direction they fly: along the up axis, along the forward axis, or away from the middle.
JSON_ENUM(ParticleWay, Up, Forward, Outward);
// How their pictures are turned: towards the camera; the same, but upright; flat on the ground, with the top
// in the object's forward direction; or in the object's own x-y plane.
JSON_ENUM(ParticleFacing, Camera, Upright, Ground, Fixed);

// Many small pictures that fly from the object and fade, or a single large one, such as a ring or a slash. It
// starts when its object becomes active, and runs on scaled time even if it is not drawn. It is drawn in its
// material's queue, also among widgets. Curves run over a particle's life, from 0 to 1.
//
//   {"class": "ParticleSystem", "picture": "Textures/Effects/Disk", "facing": "Ground", "burst": 1,
//    "rate": 0, "loops": false, "life": 0.4, "speed": 0, "size": 3, "sizes": [[0, 0.2, 3, 3], [1, 1, 0, 0]],
//    "hollow": [[0, 0.4], [1, 1]]}
class ParticleSystem final : public Renderer {
 public:
  static void Describe(Type<ParticleSystem>& type);
  ParticleSystem() { castsShadows = false; }

  // --- when they are born
  bool emits = true;
  float delay = 0;     // seconds before the first round
  float rate = 10;     // a second
  float perUnit = 0;   // for each unit that the object moves
  int32_t burst = 0;   // at once, at the beginning of each round
  float duration = 5;  // of a round
  bool loops = true;
  bool warm = false;  // begins as if it had been running for long
  int32_t maximum = 1000;

  // --- where, and which way
  EmitterShape shape = EmitterShape::Ball;
  float radius = 0;
  float flat = 1;      // of a ball or a shell: its height, as a part of its width
  float arc = 360;     // of a disk or a ring, in degrees around the forward axis
  bool even = false;   // a burst is spread evenly over that arc
  Vec3 box = Vec3(1);  // its size
  ParticleWay flies = ParticleWay::Up;
  float angle = 25;    // how far they may stray from that, in degrees
  bool level = false;  // up is the world's up, however the object is turned

  // --- what each picks
  Span life = 5, speed = 5, size = 1;  // seconds, units a second (backwards below 0), units
  Span turn = 0;                       // degrees a second
  std::optional<Span> rotation;        // in degrees, counterclockwise; if not set, random for those that turn
  Color color;
  Color otherColor{0, 0, 0, 0};  // each picks a color between both, if this one is visible
  bool keepsColor = false;       // even if Dye is called

  // --- how they move
  float playbackSpeed = 1;  // 0 freezes
  Vec3 pull = Vec3(0);      // units a second, each second
  float drag = 0;           // the part of the speed lost each second
  float sway = 0;           // wanders sideways, units a second
  float orbit = 0;          // around the up axis, degrees a second
  bool stays = true;        // particles stay behind when the object moves

  // --- how they look
  Ref<Texture> picture;       // in place of the soft dot
  Ref<Mesh> mesh;             // in place of a flat picture; in the object's own space, times the size
  Vec3 axis = Vec3(0, 1, 0);  // that a mesh turns around; if zero, each picks its own
  float shine = 0;            // 0 to 1: a picture adds its light to what is behind it, a mesh needs no sun
  ParticleFacing facing = ParticleFacing::Camera;
  float nearer = 0;                     // drawn that many units closer to the camera, clear of what it hits
  float aspect = 1;                     // height divided by width; below 0 the picture is mirrored
  bool aligned = false;                 // its top points where it flies
  float stretch = 0;                    // also makes it longer, by what it flies in that many seconds
  float growth = 1;                     // its size at the end, as a part of the size at birth
  Curve sizes, widths;                  // times its size; the second for the width alone
  std::vector<Color> colors;            // times its color, evenly spread over the life
  float flash = 0;                      // begins white, and reaches its color after this part of the life
  float fadeIn = 0.1f, fadeOut = 0.4f;  // parts of the life
  Curve hollow;                         // of a picture: the part of its radius that is cut out of the middle
  Curve wipe;  // of a picture: from -1 to 0 it appears from the left, from 0 to 1 it vanishes from the left

  void Emit(int32_t count);
  void Dye(Color dye);  // also the present particles
  // Creates no more particles, here and in all systems below. The present ones live to their end.
  void StopEmitting();
  void Restart();
  bool Alive() const { return !_particles.empty() || (emits && (loops || _time < duration)); }
  int32_t Count() const { return static_cast<int32_t>(_particles.size()); }

  Bounds WorldBounds() const override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

 protected:
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  struct Particle {
    Mat4 frame;               // the emitter's at its birth
    Vec3 position, velocity;  // in that frame
    Vec3 pull, axis;
    float age, life, size, rotation, turn, sway, shade;
  };

  Mat4 Frame() const;
  void Advance(float seconds);
  void EmitOver(float before, float seconds);
  void Move(Particle& particle, float seconds) const;
  void Bear(const Mat4& frame, float aroundArc);
  Vec3 PickPlace(float aroundArc) const;
  Vec3 PickWay(Vec3 place, float aroundArc) const;
  Vec2 ExtentOf(const Particle& particle) const;
  Color ColorOf(const Particle& particle) const;
  Vec3 WayOf(const Particle& particle) const;
  Mat4 PlaceOfPicture(const Particle& particle, const Mat4& frame, const Camera& camera) const;
  Mat4 PlaceOfMesh(const Particle& particle, const Mat4& frame) const;

  std::vector<Particle> _particles;
  float _time = 0;  // below 0 during the delay
  float _due = 0;   // fraction of the next particle
  std::optional<Vec3> _lastPosition;
  Mesh _mesh;
};
