#include "engine/drawing/ParticleSystem.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"

namespace {

const Json::Registered<ParticleSystem> registered;

constexpr Vec3 worldUp(0, 1, 0);

Ref<Material> Usual(const std::string& shader) {
  static std::map<std::string, std::unique_ptr<Material>> materials;
  std::unique_ptr<Material>& material = materials[shader];
  if (!material || !material->UsedShader()) material = std::make_unique<Material>(Shader::Find(shader));
  return material.get();
}

float SizeOf(const Mat4& place) {
  return std::max({Length(Vec3(place[0])), Length(Vec3(place[1])), Length(Vec3(place[2]))});
}

Vec3 AroundUp(float degrees) {
  return {std::sin(Radians(degrees)), 0, std::cos(Radians(degrees))};
}

Color Along(const std::vector<Color>& colors, float part) {
  const float place = Clamp01(part) * static_cast<float>(colors.size() - 1);
  const auto before = static_cast<size_t>(place);
  return Lerp(colors[before], colors[std::min(before + 1, colors.size() - 1)],
              place - static_cast<float>(before));
}

// The directions to the right and up for a picture that is not rotated.
std::pair<Vec3, Vec3> AxesOf(ParticleFacing facing, const Mat4& frame, const Object& camera) {
  if (facing == ParticleFacing::Camera) return {camera.Right(), camera.Up()};
  if (facing == ParticleFacing::Upright) return {camera.Right(), worldUp};
  if (facing == ParticleFacing::Fixed) return {Normalize(Vec3(frame[0])), Normalize(Vec3(frame[1]))};
  const Vec3 ahead = AroundUp(Degrees(std::atan2(frame[2].x, frame[2].z)));
  return {Cross(worldUp, ahead), ahead};
}

const Mesh& Square() {
  static const Mesh* square = [] {
    auto* made = new Mesh;
    made->SetPositions({{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}});
    made->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    made->SetTriangles({0, 1, 2, 2, 3, 0});
    return made;
  }();
  return *square;
}

// Copies of one shape, gathered to be drawn at once.
struct Crowd {
  Crowd(const Mesh& shape, size_t count) : shape(shape) {
    const size_t vertices = shape.Positions().size() * count;
    positions.reserve(vertices);
    normals.reserve(shape.Normals().size() * count);
    uvs.reserve(shape.Uvs().size() * count);
    uvs2.reserve(vertices);
    colors.reserve(vertices);
    triangles.reserve(shape.Triangles().size() * count);
  }

  void Add(const Mat4& place, Color tint, std::optional<Vec2> uv2) {
    const auto first = static_cast<uint32_t>(positions.size());
    for (const uint32_t corner : shape.Triangles()) triangles.push_back(first + corner);
    for (const Vec3& position : shape.Positions()) positions.emplace_back(place * Vec4(position, 1));
    const glm::mat3 turn(Cross(place[1], place[2]), Cross(place[2], place[0]), Cross(place[0], place[1]));
    const auto turned = [&](Vec3 normal) { return Normalize(turn * normal) * Length(normal); };
    for (const Vec3& normal : shape.Normals()) normals.push_back(turned(normal));
    for (const Facet& facet : shape.Facets()) facets.push_back({turned(facet.normal), facet.stroke});
    uvs.insert(uvs.end(), shape.Uvs().begin(), shape.Uvs().end());
    if (!uv2) uvs2.insert(uvs2.end(), shape.Uvs2().begin(), shape.Uvs2().end());
    uvs2.resize(positions.size(), uv2.value_or(Vec2(0)));
    for (const Color32 paint : shape.Colors()) {
      colors.push_back(Color{tint.r * paint.r / 255, tint.g * paint.g / 255, tint.b * paint.b / 255,
                             tint.a * paint.a / 255});
    }
    colors.resize(positions.size(), tint);
  }

  void MoveTo(Mesh& mesh) {
    mesh.SetPositions(std::move(positions));
    mesh.SetNormals(std::move(normals));
    mesh.SetUvs(std::move(uvs));
    mesh.SetUvs2(std::move(uvs2));
    mesh.SetColors(std::move(colors));
    mesh.SetFacets(std::move(facets));
    mesh.SetTriangles(std::move(triangles));
  }

  const Mesh& shape;
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs, uvs2;
  std::vector<Color32> colors;
  std::vector<Facet> facets;
  std::vector<uint32_t> triangles;
};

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
  JSON_FIELDS(ParticleSystem, emits, delay, rate, perUnit, burst, duration, loops, warm, maximum);
  JSON_FIELDS(ParticleSystem, shape, radius, flat, arc, even, box, flies, angle, level);
  JSON_FIELDS(ParticleSystem, life, speed, size, turn, rotation, color, otherColor, keepsColor);
  JSON_FIELDS(ParticleSystem, playbackSpeed, pull, drag, sway, orbit, stays);
  JSON_FIELDS(ParticleSystem, picture, mesh, axis, shine, facing, nearer, aspect, aligned, stretch, growth,
              sizes, widths, colors, flash, fadeIn, fadeOut, hollow, wipe);
  type.Operation("StopEmitting", &ParticleSystem::StopEmitting);
  type.Operation("Dye", &ParticleSystem::Dye);
  type.Operation("Restart", &ParticleSystem::Restart);
}

void ParticleSystem::OnSwitchedOn() {
  Renderer::OnSwitchedOn();
  if (SharedMaterials().empty()) {
    SetSharedMaterials({Usual(picture ? "Particles/Flat" : mesh ? "Particles/Body" : "Particles/Soft")});
  }
  if (picture || mesh) {
    Properties block = Block();
    if (picture) block.SetTexture("_MainTex", picture);
    block.SetFloat("_Shine", shine);
    SetBlock(block);
  }
  _mesh.SetChangesOften();
  Restart();
}

void ParticleSystem::OnSwitchedOff() {
  Renderer::OnSwitchedOff();
  _particles.clear();
}

void ParticleSystem::Restart() {
  _particles.clear();
  _time = -std::max(delay, 0.0f);
  _due = 0;
  _lastPosition.reset();
  if (emits && _time == 0) Emit(burst);
  constexpr int32_t warmingSteps = 40;
  for (int32_t i = 0; warm && i < warmingSteps; ++i) Advance((delay + life.high) / warmingSteps);
}

void ParticleSystem::StopEmitting() {
  for (const Ref<ParticleSystem>& system : Owner().GetAllInTree<ParticleSystem>(true)) system->emits = false;
}

void ParticleSystem::Dye(Color dye) {
  if (keepsColor) return;
  color = dye;
  otherColor.a = 0;
}

// --- being born

Mat4 ParticleSystem::Frame() const {
  const Mat4& place = Owner().LocalToWorld();
  if (!stays && !level) return place;
  return Trs(Owner().Position(), level ? Quat(1, 0, 0, 0) : Owner().Rotation(), Vec3(SizeOf(place)));
}

void ParticleSystem::Emit(int32_t count) {
  const Mat4 frame = Frame();
  count = std::min(count, maximum - Count());
  for (int32_t i = 0; i < count; ++i) {
    Bear(frame, even ? (static_cast<float>(i) + 0.5f) / static_cast<float>(count) : Random::Value());
  }
}

// Spreads this frame's new particles along the way that the object has moved, so that a fast object leaves no
// gaps.
void ParticleSystem::EmitOver(float before, float seconds) {
  const auto round = [this](float time) { return time < 0 ? -1 : loops ? std::floor(time / duration) : 0; };
  if (round(_time) > round(before)) Emit(burst);
  if (rate <= 0 && perUnit <= 0) return;

  Mat4 frame = Frame();
  const Vec3 to(frame[3]), from = std::exchange(_lastPosition, to).value_or(to);
  _due = std::min(_due + rate * seconds + perUnit * Distance(from, to), static_cast<float>(maximum));
  const auto whole = static_cast<int32_t>(_due);
  _due -= static_cast<float>(whole);
  for (int32_t i = 1; i <= whole && Count() < maximum; ++i) {
    frame[3] = Vec4(Lerp(from, to, static_cast<float>(i) / static_cast<float>(whole)), 1);
    Bear(frame, Random::Value());
  }
}

void ParticleSystem::Bear(const Mat4& frame, float aroundArc) {
  Particle born{};
  born.frame = frame;
  born.position = PickPlace(aroundArc);
  born.velocity = PickWay(born.position, aroundArc) * speed.Pick();
  const float scale = SizeOf(frame);
  born.pull = stays && scale > 0 ? pull * glm::mat3(frame) / (scale * scale) : pull;
  born.axis = axis == Vec3(0) ? Random::InsideSphere() : axis;
  born.size = size.Pick();
  born.life = std::max(life.Pick(), 0.01f);
  born.turn = turn.Pick();
  born.rotation = rotation.value_or(turn == Span(0) ? Span(0) : Span(0, 360)).Pick();
  born.sway = Random::Range(0.0f, 2 * Pi);
  born.shade = Random::Value();
  _particles.push_back(born);
}

Vec3 ParticleSystem::PickPlace(float aroundArc) const {
  switch (shape) {
    case EmitterShape::Ball:
      return Random::InsideSphere() * Vec3(1, flat, 1) * radius;
    case EmitterShape::Shell:
      return Normalize(Random::InsideSphere()) * Vec3(1, flat, 1) * radius;
    case EmitterShape::Disk:
      return AroundUp((aroundArc - 0.5f) * arc) * radius * std::sqrt(Random::Value());
    case EmitterShape::Ring:
      return AroundUp((aroundArc - 0.5f) * arc) * radius;
    case EmitterShape::Box:
      break;
  }
  return (Vec3{Random::Value(), Random::Value(), Random::Value()} - 0.5f) * box;
}

Vec3 ParticleSystem::PickWay(Vec3 place, float aroundArc) const {
  const float tilt = Radians(angle) * std::sqrt(Random::Value());
  const Vec3 strayed = AroundUp(Random::Range(0.0f, 360.0f)) * std::sin(tilt) + worldUp * std::cos(tilt);
  if (flies == ParticleWay::Up) return strayed;
  Vec3 way = flies == ParticleWay::Forward ? Vec3(0, 0, 1) : Normalize(place);
  if (way == Vec3(0)) {
    const bool lies = shape == EmitterShape::Disk || shape == EmitterShape::Ring;
    way = lies ? AroundUp((aroundArc - 0.5f) * arc) : Normalize(Random::InsideSphere() * Vec3(1, flat, 1));
  }
  return FromToRotation(worldUp, way) * strayed;
}

// --- living

void ParticleSystem::OnFrame() {
  const float seconds = Clock::FrameTime() * playbackSpeed;
  if (seconds > 0) Advance(seconds);
}

// New particles are moved, too, but never so far that they end before anybody has seen them.
void ParticleSystem::Advance(float seconds) {
  for (Particle& particle : _particles) Move(particle, seconds);
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.life; });

  const float before = std::exchange(_time, _time + seconds);
  if (!emits || _time < 0 || (!loops && before >= duration)) return;
  const float running = std::min(seconds, _time);
  const size_t first = _particles.size();
  EmitOver(before, running);
  for (size_t i = first; i < _particles.size(); ++i) {
    Move(_particles[i], std::min(running, _particles[i].life) * 0.5f);
  }
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
  particle.age += seconds;
  particle.velocity = (particle.velocity + particle.pull * seconds) * std::max(0.0f, 1 - drag * seconds);
  particle.position += particle.velocity * seconds;
  particle.rotation += particle.turn * seconds;
  if (sway > 0) {
    const float t = particle.sway + particle.age;
    particle.position += Vec3(std::sin(t * 1.3f), std::sin(t * 0.7f) * 0.5f, std::cos(t)) * (sway * seconds);
  }
  if (orbit != 0) {
    const Quat around = AngleAxis(orbit * seconds, worldUp);
    particle.position = around * particle.position;
    particle.velocity = around * particle.velocity;
  }
}

// --- being drawn

Vec2 ParticleSystem::ExtentOf(const Particle& particle) const {
  const float part = particle.age / particle.life;
  const float wide = particle.size * Lerp(1, growth, part) * (sizes.Empty() ? 1 : sizes.At(part));
  return {std::copysign(wide, aspect) * (widths.Empty() ? 1 : widths.At(part)), wide * std::abs(aspect)};
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
  const float part = particle.age / particle.life;
  Color shown = otherColor.a > 0 ? Lerp(color, otherColor, particle.shade) : color;
  if (!colors.empty()) {
    const Color times = Along(colors, part);
    shown = {shown.r * times.r, shown.g * times.g, shown.b * times.b, shown.a * times.a};
  }
  if (part < flash) shown = Lerp(Color{1, 1, 1, shown.a}, shown, part / flash);
  shown.a *= Clamp01(std::min(fadeIn > 0 ? part / fadeIn : 1, fadeOut > 0 ? (1 - part) / fadeOut : 1));
  return shown;
}

Vec3 ParticleSystem::WayOf(const Particle& particle) const {
  return particle.velocity + Cross(worldUp, particle.position) * Radians(orbit);
}

Mat4 ParticleSystem::PlaceOfPicture(const Particle& particle, const Mat4& frame, const Camera& camera) const {
  const auto [right, up] = AxesOf(facing, frame, camera.Owner());
  const float scale = SizeOf(frame);
  Vec2 extent = ExtentOf(particle) * scale;
  Vec2 top(-std::sin(Radians(particle.rotation)), std::cos(Radians(particle.rotation)));
  if (aligned || stretch > 0) {
    const Vec3 way = glm::mat3(frame) * WayOf(particle);
    const Vec2 seen(Dot(way, right), Dot(way, up));
    if (seen != Vec2(0)) top = seen / Length(seen);
    extent.y += 2 * Length(seen) * stretch;
  }
  Vec3 middle(frame * Vec4(particle.position, 1));
  if (nearer != 0) {
    const Vec3 back = camera.orthographic ? -camera.Owner().Forward() : camera.Owner().Position() - middle;
    middle += Normalize(back) * nearer * scale;
  }
  return {Vec4((right * top.y - up * top.x) * extent.x, 0), Vec4((right * top.x + up * top.y) * extent.y, 0),
          Vec4(0), Vec4(middle, 1)};
}

Mat4 ParticleSystem::PlaceOfMesh(const Particle& particle, const Mat4& frame) const {
  const Vec2 extent = glm::abs(ExtentOf(particle));
  Quat turned = AngleAxis(particle.rotation, particle.axis);
  if (aligned || stretch > 0) turned = FromToRotation(worldUp, WayOf(particle)) * turned;
  const float height = extent.y + 2 * Length(particle.velocity) * stretch;
  return frame * Trs(particle.position, turned, {extent.x, height, extent.x});
}

Bounds ParticleSystem::WorldBounds() const {
  Bounds bounds;
  if (_particles.empty()) return bounds;
  const Mat4 now = Frame();
  const Bounds& shape = (mesh ? *mesh : Square()).LocalBounds();
  const float corner = Length(Max(-shape.low, shape.high));
  for (const Particle& particle : _particles) {
    const Mat4& frame = stays ? particle.frame : now;
    const float reach =
        corner * (Length(ExtentOf(particle)) + 2 * Length(WayOf(particle)) * stretch) + nearer;
    bounds.Grow(Bounds::Around(Vec3(frame * Vec4(particle.position, 1)), Vec3(2 * reach * SizeOf(frame))));
  }
  return bounds;
}

// For pictures, the second uv says how much of them is hollow and wiped.
void ParticleSystem::Draw(const Camera& camera, DrawList& list) {
  Crowd crowd(mesh ? *mesh : Square(), _particles.size());
  const Mat4 now = Frame();
  for (const Particle& particle : _particles) {
    const Mat4& frame = stays ? particle.frame : now;
    const float part = particle.age / particle.life;
    crowd.Add(mesh ? PlaceOfMesh(particle, frame) : PlaceOfPicture(particle, frame, camera),
              ColorOf(particle),
              picture ? std::optional(Vec2(hollow.At(part), wipe.At(part))) : std::nullopt);
  }
  crowd.MoveTo(_mesh);
  DrawMesh(camera, list, _mesh, {});
}
