#include "engine/drawing/ParticleSystem.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"

namespace {

const Json::Registered<ParticleSystem> registered;

Ref<Material> Usual() {
  static std::unique_ptr<Material> material;
  if (!material || !material->UsedShader()) {
    material = std::make_unique<Material>(Shader::Find("Particles/Soft"));
  }
  return material.get();
}

float SizeOf(const Object& object) {
  const Mat4& place = object.LocalToWorld();
  return std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
}

}  // namespace

float Span::Pick() const {
  return low == high ? low : Random::Range(low, high);
}

void Json::FieldOf<Span>::Read(Span& field, const Value& value, Reading& reading) {
  if (value.IsNumber()) {
    field = value.AsFloat();
  } else if (value.IsArray() && value.Size() == 2) {
    field = {value[0].AsFloat(), value[1].AsFloat()};
  } else {
    reading.Problem("a number or [low, high] is expected");
  }
}

void ParticleSystem::Describe(Type<ParticleSystem>& type) {
  type.Base<Renderer>();
  type.Field("emits", &ParticleSystem::emits);
  type.Field("rate", &ParticleSystem::rate);
  type.Field("burst", &ParticleSystem::burst);
  type.Field("duration", &ParticleSystem::duration);
  type.Field("loops", &ParticleSystem::loops);
  type.Field("maximum", &ParticleSystem::maximum);
  type.Field("life", &ParticleSystem::life);
  type.Field("speed", &ParticleSystem::speed);
  type.Field("size", &ParticleSystem::size);
  type.Field("turn", &ParticleSystem::turn);
  type.Field("color", &ParticleSystem::color);
  type.Field("otherColor", &ParticleSystem::otherColor);
  type.Field("radius", &ParticleSystem::radius);
  type.Field("flat", &ParticleSystem::flat);
  type.Field("angle", &ParticleSystem::angle);
  type.Field("playbackSpeed", &ParticleSystem::playbackSpeed);
  type.Field("pull", &ParticleSystem::pull);
  type.Field("drag", &ParticleSystem::drag);
  type.Field("sway", &ParticleSystem::sway);
  type.Field("growth", &ParticleSystem::growth);
  type.Field("fadeIn", &ParticleSystem::fadeIn);
  type.Field("fadeOut", &ParticleSystem::fadeOut);
  type.Field("stretch", &ParticleSystem::stretch);
  type.Field("stays", &ParticleSystem::stays);
  type.Operation("StopEmitting", &ParticleSystem::StopEmitting);
  type.Operation("Restart", &ParticleSystem::Restart);
}

void ParticleSystem::OnSwitchedOn() {
  Renderer::OnSwitchedOn();
  if (SharedMaterials().empty()) SetSharedMaterials({Usual()});
  _mesh.SetChangesOften();
  Restart();
}

void ParticleSystem::OnSwitchedOff() {
  Renderer::OnSwitchedOff();
  _particles.clear();
}

void ParticleSystem::Restart() {
  _particles.clear();
  _time = _due = 0;
  _changed = true;
  if (emits) Emit(burst);
}

void ParticleSystem::StopEmitting() {
  for (const Ref<ParticleSystem>& system : Owner().GetAllInTree<ParticleSystem>(true)) system->emits = false;
}

void ParticleSystem::Emit(int32_t count) {
  for (int32_t i = 0; i < count && Count() < maximum; ++i) Bear();
}

void ParticleSystem::Bear() {
  Particle born{};
  Vec3 from = Random::InsideSphere();
  from.y *= flat;
  const float tilt = glm::radians(angle) * std::sqrt(Random::Value()), round = Random::Range(0.0f, 6.2832f);
  const Vec3 way(std::sin(tilt) * std::cos(round), std::cos(tilt), std::sin(tilt) * std::sin(round));
  born.position = from * radius;
  born.velocity = way * speed.Pick();
  born.size = size.Pick();
  if (stays) {
    const float scale = SizeOf(Owner());
    born.position = Owner().ToWorld(born.position);
    born.velocity = Owner().Rotation() * born.velocity * scale;
    born.size *= scale;
  }
  born.life = std::max(life.Pick(), 0.01f);
  born.turn = turn.Pick();
  born.rotation = turn == Span(0) ? 0 : Random::Range(0.0f, 360.0f);
  born.sway = Random::Range(0.0f, 6.2832f);
  born.color = otherColor.a > 0 ? Lerp(color, otherColor, Random::Value()) : color;
  _particles.push_back(born);
}

void ParticleSystem::OnFrame() {
  const float seconds = Clock::FrameTime() * playbackSpeed;
  if (seconds <= 0) return;
  const float before = _time;
  _time += seconds;
  if (emits && (loops || before < duration)) {
    if (loops && duration > 0 && std::floor(_time / duration) > std::floor(before / duration)) Emit(burst);
    _due = std::min(_due + rate * seconds, static_cast<float>(maximum));
    const auto whole = static_cast<int32_t>(_due);
    _due -= static_cast<float>(whole);
    Emit(whole);
  }

  const float kept = std::max(0.0f, 1 - drag * seconds);
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity = (particle.velocity + pull * seconds) * kept;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.turn * seconds;
    if (sway > 0) {
      const float t = particle.sway + particle.age;
      particle.position +=
          Vec3(std::sin(t * 1.3f), std::sin(t * 0.7f) * 0.5f, std::cos(t)) * (sway * seconds);
    }
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.life; });
  _changed = true;
}

Bounds ParticleSystem::WorldBounds() const {
  Bounds bounds;
  float reach = 0;
  for (const Particle& particle : _particles) {
    bounds.Grow(particle.position);
    reach =
        std::max(reach, particle.size * std::max(1.0f, growth) + glm::length(particle.velocity) * stretch);
  }
  if (bounds.Empty()) return bounds;
  bounds.low -= Vec3(reach);
  bounds.high += Vec3(reach);
  return stays ? bounds : bounds.Placed(Owner().LocalToWorld());
}

// Each particle is a quad around its place; the shader turns it towards the camera. The second uv has the
// corner, the normal the way that it is stretched along.
void ParticleSystem::Fill() {
  std::vector<Vec3> positions, ways;
  std::vector<Vec2> uvs, corners;
  std::vector<Color32> colors;
  std::vector<uint32_t> triangles;
  const float scale = stays ? 1 : SizeOf(Owner());
  for (const Particle& particle : _particles) {
    const float part = particle.age / particle.life;
    const float half = particle.size * 0.5f * (1 + (growth - 1) * part) * scale;
    const float shown = std::min(fadeIn > 0 ? part / fadeIn : 1, fadeOut > 0 ? (1 - part) / fadeOut : 1);
    Color32 shade = particle.color;
    shade.a = static_cast<uint8_t>(static_cast<float>(shade.a) * Clamp01(shown));
    const float turned = glm::radians(particle.rotation);
    const Vec2 right = Vec2(std::cos(turned), std::sin(turned)) * half, up(-right.y, right.x);
    const auto first = static_cast<uint32_t>(positions.size());
    for (const Vec2& corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
      positions.push_back(particle.position);
      ways.push_back(particle.velocity * stretch);
      uvs.push_back(corner * 0.5f + 0.5f);
      corners.push_back(right * corner.x + up * corner.y);
      colors.push_back(shade);
    }
    for (const uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) triangles.push_back(first + corner);
  }
  _mesh.SetPositions(std::move(positions));
  _mesh.SetNormals(std::move(ways));
  _mesh.SetUvs(std::move(uvs));
  _mesh.SetUvs2(std::move(corners));
  _mesh.SetColors(std::move(colors));
  _mesh.SetTriangles(std::move(triangles));
}

void ParticleSystem::Draw(const Camera& camera, DrawList& list) {
  if (std::exchange(_changed, false)) Fill();
  DrawCall call;
  if (!stays) call.place = Owner().LocalToWorld();
  DrawMesh(camera, list, _mesh, call);
}
