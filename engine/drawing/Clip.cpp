#include "engine/drawing/Clip.h"

#include "engine/base/ByteStream.h"
#include "engine/content/Resources.h"
#include "json/Parser.h"

namespace {

constexpr std::string_view mark = "CLIP1";

template <class V, class Mix>
V At(const std::vector<V>& values, float time, Mix mix) {
  if (values.size() == 1) return values[0];
  const float place = std::clamp(time * Clip::Rate, 0.0f, static_cast<float>(values.size() - 1));
  const auto first = static_cast<size_t>(place);
  const size_t second = std::min(first + 1, values.size() - 1);
  return mix(values[first], values[second], place - static_cast<float>(first));
}

Quat MixTurns(const Quat& a, const Quat& b, float t) {
  const Quat near = glm::dot(a, b) < 0 ? -b : b;
  return glm::normalize(a * (1 - t) + near * t);
}

Vec3 Mix(const Vec3& a, const Vec3& b, float t) {
  return a + (b - a) * t;
}

// Keys [time, x, y, z], joined by a smooth curve through all of them.
std::vector<Vec3> Joined(const Json::Value& keys, float length) {
  std::vector<Vec4> known;
  for (const Json::Value key : keys.Elements()) {
    known.emplace_back(key[1].AsFloat(), key[2].AsFloat(), key[3].AsFloat(), key[0].AsFloat());
  }
  std::vector<Vec3> values;
  if (known.empty()) return values;
  const auto frames = known.size() == 1 ? 1 : static_cast<int32_t>(std::ceil(length * Clip::Rate)) + 1;
  size_t next = 0;
  for (int32_t frame = 0; frame < frames; ++frame) {
    const float time = static_cast<float>(frame) / Clip::Rate;
    while (next < known.size() && known[next].w <= time) ++next;
    if (next == 0 || next == known.size()) {
      values.emplace_back(known[next == 0 ? 0 : next - 1]);
      continue;
    }
    const Vec4 from = known[next - 1], to = known[next];
    const Vec4 before = next >= 2 ? known[next - 2] : from,
               after = next + 1 < known.size() ? known[next + 1] : to;
    const float span = to.w - from.w, t = (time - from.w) / span;
    const auto slope = [&](const Vec4& a, const Vec4& b) {
      return b.w > a.w ? (Vec3(b) - Vec3(a)) * (span / (b.w - a.w)) : Vec3(0);
    };
    const Vec3 leaving = next >= 2 ? slope(before, to) : Vec3(0);
    const Vec3 arriving = next + 1 < known.size() ? slope(from, after) : Vec3(0);
    const float t2 = t * t, t3 = t2 * t;
    values.push_back(Vec3(from) * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) +
                     Vec3(to) * (3 * t2 - 2 * t3) + arriving * (t3 - t2));
  }
  return values;
}

}  // namespace

Pose Pose::Between(const Pose& a, const Pose& b, float t) {
  return {Mix(a.position, b.position, t), MixTurns(a.rotation, b.rotation, t), Mix(a.scale, b.scale, t)};
}

void Clip::Sample(const Track& track, float time, Pose& pose) const {
  if (!track.positions.empty()) pose.position = At(track.positions, time, Mix);
  if (!track.rotations.empty()) pose.rotation = At(track.rotations, time, MixTurns);
  if (!track.scales.empty()) pose.scale = At(track.scales, time, Mix);
}

std::string Clip::Save() const {
  ByteWriter out;
  out.Write(mark);
  out.Write(length);
  out.Write(static_cast<uint8_t>(loops));
  const auto moves = [](const Track& track) {
    return !track.positions.empty() || !track.rotations.empty() || !track.scales.empty();
  };
  out.Write(static_cast<uint32_t>(std::ranges::count_if(tracks, moves)));
  for (const Track& track : tracks) {
    if (!moves(track)) continue;
    out.Write(track.path);
    out.Write(track.positions);
    out.Write(track.rotations);
    out.Write(track.scales);
  }
  out.Write(static_cast<uint32_t>(events.size()));
  for (const Event& event : events) {
    out.Write(event.time);
    out.Write(event.operation);
    out.Write(event.text);
  }
  return out.Take();
}

std::unique_ptr<Clip> Clip::Load(std::string_view bytes) {
  ByteReader in(bytes);
  if (in.Text() != mark) throw std::runtime_error("this is no clip");
  auto clip = std::make_unique<Clip>();
  in.Read(clip->length);
  uint8_t loops = 0;
  in.Read(loops);
  clip->loops = loops != 0;
  clip->tracks.resize(in.Count());
  for (Track& track : clip->tracks) {
    track.path = in.Text();
    in.Read(track.positions);
    in.Read(track.rotations);
    in.Read(track.scales);
  }
  clip->events.resize(in.Count());
  for (Event& event : clip->events) {
    in.Read(event.time);
    event.operation = in.Text();
    event.text = in.Text();
  }
  return clip;
}

std::unique_ptr<Clip> Clip::Read(const Json::Value& file) {
  auto clip = std::make_unique<Clip>();
  clip->length = file["length"].AsFloat();
  if (!(clip->length > 0) || clip->length > 600)
    throw std::runtime_error("\"length\" must be 0 to 600 seconds");
  clip->loops = file["loops"].AsBoolean();
  for (const auto [path, moves] : file["tracks"].Members()) {
    Track& track = clip->tracks.emplace_back();
    track.path = path;
    track.positions = Joined(moves["position"], clip->length);
    track.scales = Joined(moves["scale"], clip->length);
    for (const Vec3& degrees : Joined(moves["rotation"], clip->length)) {
      track.rotations.push_back(FromEuler(degrees));
    }
  }
  for (const Json::Value event : file["events"].Elements()) {
    clip->events.push_back({event[0].AsFloat(), event[1].Text(), event[2].Text()});
  }
  return clip;
}

static const ResourceLoader packed(typeid(Clip), ".clip",
                                   [](const std::string&, std::string bytes) { return Clip::Load(bytes); });
static const ResourceLoader written(typeid(Clip), ".clip.json", [](const std::string&, std::string bytes) {
  return Clip::Read(Json::Parser::Parse(bytes));
});
