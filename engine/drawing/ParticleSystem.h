#pragma once

#include "engine/drawing/Renderer.h"

// From a low to a high number, evenly spread.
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

// Many small pictures that fly up from its object and fade. It begins when its object becomes active, lives
// on scaled time, drawn or not, and is drawn in its material's queue, between widgets too.
class ParticleSystem final : public Renderer {
 public:
  static void Describe(Type<ParticleSystem>& type);

  // --- what is born
  bool emits = true;
  float rate = 10;     // a second
  int32_t burst = 0;   // at once, at the beginning of each round
  float duration = 5;  // of a round
  bool loops = true;
  int32_t maximum = 1000;
  Span life = 5, speed = 5, size = 1, turn = 0;  // seconds, units a second, units, degrees a second
  Color color;
  Color otherColor{0, 0, 0, 0};  // each picks between both, if this one shows at all
  // Where: around the object within the radius (flat below 1: a disk), flying within the angle around its up
  // axis.
  float radius = 0;
  float flat = 1;
  float angle = 25;

  // --- how it lives
  float playbackSpeed = 1;              // 0 freezes
  Vec3 pull = Vec3(0);                  // units a second, each second
  float drag = 0;                       // the part of the speed lost each second
  float sway = 0;                       // wanders sideways, units a second
  float growth = 1;                     // its size at the end, as a part of the size at birth
  float fadeIn = 0.1f, fadeOut = 0.4f;  // parts of the life
  float stretch = 0;                    // drawn longer along its way, seconds of it
  bool stays = true;                    // where it was born, when the object moves on

  void Emit(int32_t count);
  // No more are born, here and in all systems below; those that live play out.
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
    Vec3 position, velocity;
    float age, life, size, rotation, turn, sway;
    Color32 color;
  };

  void Bear();
  void Fill();

  std::vector<Particle> _particles;
  float _time = 0;
  float _due = 0;  // parts of a particle
  bool _changed = true;
  Mesh _mesh;
};
