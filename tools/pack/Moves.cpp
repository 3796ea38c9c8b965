#include "tools/pack/Moves.h"

#include "tools/pack/Puppet.h"

namespace {

constexpr auto boneCount = static_cast<size_t>(Bone::Count);
constexpr int32_t framesToSettle = 20;  // for cloth

float SecondsOf(int32_t frames) {
  return static_cast<float>(frames) / Clip::Rate;
}

std::string PathOf(Bone bone) {
  const std::string name = boneNames[static_cast<size_t>(bone)];
  return bone == Bone::Hips ? name : PathOf(Skeleton::ParentOf(bone)) + "/" + name;
}

// A figure that stays in a pose breathes about once in two seconds, and sways once in the whole loop.
void Breathe(Stance& stance, float round, int32_t frames) {
  const float breaths = round * static_cast<float>(std::max(frames / 60, 1));
  const float breath = std::sin(breaths), sway = std::sin(round);
  stance[Channel::Hips] += Vec3(1.3f * sway, 0.7f * breath - 0.7f, 0);
  stance[Channel::Spine] += Vec3(-1.6f * breath, 0, 1.2f * sway);
  stance[Channel::Head] += Vec3(1.2f * std::sin(breaths - 0.8f), 5 * std::sin(round - 0.6f), 0);
  stance[Channel::Right] += Vec3(0.8f, 1.8f, 0.6f) * std::sin(breaths - 0.5f);
  stance[Channel::Left] += Vec3(-0.8f, 1.8f, 0.6f) * std::sin(breaths - 0.7f);
  stance[Channel::RightGrip].x += 1.2f * std::sin(breaths - 0.9f);
  stance[Channel::LeftGrip].x += 1.6f * std::sin(breaths - 1.1f);
  stance[Channel::Gaze].x -= 40 * std::sin(round - 0.6f);  // the eyes keep their direction
}

// Blinks about every four seconds, for a sixth of a second. For a moment, the eyes look somewhere else.
void Blink(Stance& stance, int32_t frame) {
  constexpr std::array<float, 5> closed = {60, 100, 100, 70, 30};
  const int32_t since = frame % 120 - 45;
  if (since >= 0 && since < std::ssize(closed))
    stance[Channel::Lids].x = std::max(stance[Channel::Lids].x, closed[since]);
  if (since >= 2 && since < 36) stance[Channel::Gaze] += Vec3(90, -20, 0);
}

void PoseAt(Puppet& puppet, const Act& act, int32_t frame) {
  const int32_t frames = act.Frames();
  const int32_t at = act.loops ? (frame % frames + frames) % frames : std::max(frame, 0);
  const float round = 2 * Pi * static_cast<float>(at) / static_cast<float>(frames);
  Stance stance = act.At(at);
  if (act.loops) Breathe(stance, round, frames);
  Blink(stance, at);
  puppet.Take(stance, std::sin(round * static_cast<float>(std::max(frames / 60, 1))));
}

// Stores a value that never changes only once, and does not store it at all if the layout has the same.
template <class V>
void Shorten(std::vector<V>& values, V atRest) {
  const auto isAll = [&](V one) {
    return std::ranges::all_of(values, [&](V value) { return glm::length(value - one) < 0.0001f; });
  };
  if (isAll(values.front())) values.resize(isAll(atRest) ? 0 : 1);
  values.shrink_to_fit();
}

}  // namespace

Clip Record(const Figure& figure, const Act& act) {
  Clip clip;
  clip.length = SecondsOf(act.Frames());
  clip.loops = act.loops;
  clip.tracks.resize(boneCount);
  Puppet puppet(figure);
  for (int32_t frame = -framesToSettle * (act.loops ? 2 : 1); frame <= act.Frames(); ++frame) {
    PoseAt(puppet, act, frame);
    for (size_t bone = 0; frame >= 0 && bone < boneCount; ++bone) {
      const Pose pose = puppet.Local(static_cast<Bone>(bone));
      clip.tracks[bone].positions.push_back(pose.position);
      clip.tracks[bone].rotations.push_back(pose.rotation);
      clip.tracks[bone].scales.push_back(pose.scale);
    }
  }
  for (size_t bone = 0; bone < boneCount; ++bone) {
    Clip::Track& track = clip.tracks[bone];
    track.path = PathOf(static_cast<Bone>(bone));
    Shorten(track.positions, figure.skeleton.FromParent(static_cast<Bone>(bone)));
    Shorten(track.rotations, Quat(1, 0, 0, 0));
    Shorten(track.scales, Vec3(1));
  }
  for (const Act::Key& key : act.keys) {
    if (key.lands) clip.events.push_back({SecondsOf(key.frame), "Action", "Blow"});
  }
  return clip;
}

Timing TimingOf(const Figure& figure, const Act& act, const Clip& clip) {
  Timing timing{.frames = act.Frames(), .blows = {}};
  for (const Act::Key& key : act.keys) {
    if (key.swings && timing.swing == 0) timing.swing = key.frame;
    if (key.lands) timing.blows.push_back(key.frame);
  }
  if (timing.blows.empty()) return timing;
  const BonePlaces bones = PlaceBones(figure.skeleton, clip, timing.blows.back());
  for (const Tip& tip : {figure.weapon, figure.offhand})
    timing.reach = std::max(timing.reach, Carried(figure.skeleton, bones, tip.hand, tip.place).z);
  return timing;
}

BonePlaces PlaceBones(const Skeleton& skeleton, const Clip& clip, int32_t frame) {
  BonePlaces bones;
  for (size_t i = 0; i < boneCount; ++i) {
    const auto bone = static_cast<Bone>(i);
    Pose local{skeleton.FromParent(bone)};
    clip.Sample(clip.tracks.at(i), SecondsOf(frame), local);
    const Mat4 place = Trs(local.position, local.rotation, local.scale);
    bones[i] = bone == Bone::Hips ? place : bones[static_cast<size_t>(Skeleton::ParentOf(bone))] * place;
  }
  return bones;
}

Vec3 Carried(const Skeleton& skeleton, const BonePlaces& bones, Bone bone, Vec3 point) {
  return bones[static_cast<size_t>(bone)] * Vec4(point - skeleton.At(bone), 1);
}
