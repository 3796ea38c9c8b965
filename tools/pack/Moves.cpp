#include "tools/pack/Moves.h"

namespace {

constexpr float full = 6.2831853f;

// What a pose is told by. Places are in parts of the body's height, from where they are when it stands; hands
// are told from their shoulder, in parts of the arm. Turns are degrees in the figure's space.
enum Channel {
  Hips,
  HipsTurn,
  Spine,  // added to the turn of the hips
  Head,
  RightHand,
  RightGrip,
  LeftHand,
  LeftGrip,
  Join,  // x: how firmly the left hand holds the weapon of the right one; y: how far along it
  RightFoot,
  RightFootTurn,
  LeftFoot,
  LeftFootTurn,
  ChannelCount,
};

using Stance = std::array<Vec3, ChannelCount>;

struct Key {
  float time;
  std::vector<std::pair<Channel, Vec3>> set;
};

// --- how one stands, by what one holds

Stance StandingWith(const std::string& manner) {
  Stance s{};
  s[Hips] = {0, -0.014f, 0};
  s[HipsTurn] = {0, 10, 0};
  s[Spine] = {3, 2, 0};
  s[Head] = {2, 2, 0};
  s[RightHand] = {0.16f, -0.84f, 0.3f};
  s[RightGrip] = {8, -6, 0};
  s[LeftHand] = {-0.16f, -0.84f, 0.3f};
  s[LeftGrip] = {8, 6, 0};
  s[RightFoot] = {0.018f, 0, -0.05f};
  s[RightFootTurn] = {0, 26, 0};
  s[LeftFoot] = {-0.016f, 0, 0.045f};
  s[LeftFootTurn] = {0, -8, 0};
  const auto hands = [&s](Vec3 right, Vec3 rightGrip, Vec3 left, Vec3 leftGrip) {
    s[RightHand] = right;
    s[RightGrip] = rightGrip;
    s[LeftHand] = left;
    s[LeftGrip] = leftGrip;
  };
  if (manner == "sword") {
    hands({0.24f, -0.72f, 0.42f}, {-34, -14, 0}, {-0.16f, -0.62f, 0.52f}, {0, -14, 0});
  } else if (manner == "heavy") {
    hands({-0.1f, -0.66f, 0.46f}, {-58, 26, 0}, {0, 0, 0}, {-58, 26, 0});
    s[Join] = {1, -0.1f, 0};
    s[RightFoot] += Vec3(0.02f, 0, -0.015f);
    s[LeftFoot] += Vec3(-0.02f, 0, 0.01f);
  } else if (manner == "spear" || manner == "staff") {
    hands({0.42f, -0.42f, 0.42f}, {-89, 0, 0}, {-0.2f, -0.86f, 0.22f}, {10, 10, 0});
  } else if (manner == "bow") {
    hands({0.18f, -0.84f, 0.26f}, {10, -10, 0}, {-0.26f, -0.74f, 0.42f}, {24, -24, 12});
  } else if (manner == "cast") {
    hands({0.3f, -0.5f, 0.56f}, {-20, -12, 0}, {-0.3f, -0.56f, 0.5f}, {-20, 12, 0});
    s[HipsTurn].y = 4;
  } else if (manner == "daggers") {
    hands({0.3f, -0.58f, 0.5f}, {-24, -34, 0}, {-0.24f, -0.5f, 0.6f}, {-20, 40, 0});
    s[Hips].y = -0.035f;
    s[Spine].x = 10;
  } else if (manner == "fists") {
    hands({0.34f, -0.74f, 0.4f}, {30, -20, 0}, {-0.34f, -0.7f, 0.46f}, {30, 20, 0});
    s[Hips].y = -0.03f;
    s[Spine].x = 9;
  }
  return s;
}

// --- blows, by what one holds

std::vector<Key> BlowWith(const std::string& manner) {
  if (manner == "heavy") {
    return {{0.42f,
             {{Hips, {0, 0, -0.04f}},
              {HipsTurn, {0, 24, 0}},
              {Spine, {-12, 12, 0}},
              {RightHand, {-0.12f, 0.42f, 0.3f}},
              {RightGrip, {-148, 8, 0}},
              {LeftFoot, {-0.036f, 0.02f, 0.06f}}}},
            {0.56f,
             {{Hips, {0, -0.075f, 0.09f}},
              {HipsTurn, {0, -8, 0}},
              {Spine, {34, -8, 0}},
              {RightHand, {-0.3f, -0.5f, 0.72f}},
              {RightGrip, {30, 4, 0}},
              {LeftFoot, {-0.04f, 0, 0.15f}}}},
            {0.82f,
             {{Hips, {0, -0.08f, 0.09f}},
              {Spine, {36, -8, 0}},
              {RightHand, {-0.3f, -0.54f, 0.7f}},
              {RightGrip, {34, 4, 0}},
              {LeftFoot, {-0.04f, 0, 0.15f}}}},
            {1.3f, {}}};
  }
  if (manner == "spear") {
    return {{0.32f,
             {{Hips, {0, -0.02f, -0.05f}},
              {HipsTurn, {0, 44, 0}},
              {Spine, {2, 14, 0}},
              {RightHand, {0.14f, -0.4f, -0.34f}},
              {RightGrip, {-4, -4, 0}},
              {Join, {1, 0.17f, 0}},
              {LeftFoot, {-0.016f, 0.02f, 0.08f}}}},
            {0.43f,
             {{Hips, {0, -0.06f, 0.12f}},
              {HipsTurn, {0, 4, 0}},
              {Spine, {14, -14, 0}},
              {RightHand, {-0.2f, -0.26f, 0.78f}},
              {RightGrip, {-2, 0, 0}},
              {Join, {1, 0.09f, 0}},
              {LeftFoot, {-0.02f, 0, 0.2f}}}},
            {0.66f,
             {{Hips, {0, -0.06f, 0.12f}},
              {HipsTurn, {0, 4, 0}},
              {RightHand, {-0.2f, -0.28f, 0.76f}},
              {RightGrip, {-2, 0, 0}},
              {Join, {1, 0.09f, 0}},
              {LeftFoot, {-0.02f, 0, 0.2f}}}},
            {1.15f, {}}};
  }
  if (manner == "staff" || manner == "cast") {
    return {{0.42f,
             {{Hips, {0, 0.004f, -0.03f}},
              {Spine, {-12, 14, 0}},
              {Head, {-8, 0, 0}},
              {RightHand, {0.34f, 0.3f, 0.3f}},
              {RightGrip, {-104, 0, 0}},
              {LeftHand, {-0.5f, 0.04f, 0.5f}},
              {LeftGrip, {-60, 0, 0}}}},
            {0.56f,
             {{Hips, {0, -0.03f, 0.07f}},
              {Spine, {16, -14, 0}},
              {RightHand, {-0.02f, -0.08f, 0.94f}},
              {RightGrip, {-46, 0, 0}},
              {LeftHand, {-0.1f, -0.04f, 0.92f}},
              {LeftGrip, {-70, 0, 0}},
              {LeftFoot, {-0.016f, 0, 0.12f}}}},
            {0.92f,
             {{Hips, {0, -0.03f, 0.07f}},
              {Spine, {14, -12, 0}},
              {RightHand, {0, -0.1f, 0.92f}},
              {RightGrip, {-48, 0, 0}},
              {LeftHand, {-0.12f, -0.04f, 0.9f}},
              {LeftGrip, {-74, 0, 0}},
              {LeftFoot, {-0.016f, 0, 0.12f}}}},
            {1.4f, {}}};
  }
  if (manner == "bow") {
    const Vec3 aim{0.12f, 0.02f, 0.98f};
    return {{0.3f,
             {{HipsTurn, {0, 58, 0}},
              {Spine, {0, 14, 0}},
              {LeftHand, {0.16f, -0.06f, 0.96f}},
              {LeftGrip, {0, 0, 0}},
              {RightHand, {-0.5f, -0.06f, 0.72f}},
              {RightGrip, {0, 0, 0}}}},
            {0.66f,
             {{HipsTurn, {0, 66, 0}},
              {Spine, {-2, 18, 0}},
              {LeftHand, aim},
              {LeftGrip, {-3, 0, 0}},
              {RightHand, {-0.32f, 0.12f, 0.3f}},
              {RightGrip, {0, 0, 0}}}},
            {0.78f,
             {{HipsTurn, {0, 66, 0}},
              {LeftHand, aim},
              {LeftGrip, {-3, 0, 0}},
              {RightHand, {-0.32f, 0.12f, 0.28f}},
              {RightGrip, {0, 0, 0}}}},
            {0.84f,
             {{HipsTurn, {0, 68, 0}},
              {Spine, {-4, 22, 0}},
              {LeftHand, aim},
              {LeftGrip, {8, 0, 0}},
              {RightHand, {0.3f, 0.16f, -0.2f}},
              {RightGrip, {-30, 40, 0}}}},
            {1.05f,
             {{HipsTurn, {0, 64, 0}},
              {LeftHand, aim},
              {LeftGrip, {4, 0, 0}},
              {RightHand, {0.32f, 0.04f, -0.2f}},
              {RightGrip, {-30, 40, 0}}}},
            {1.5f, {}}};
  }
  if (manner == "daggers") {
    return {{0.16f,
             {{Hips, {0, -0.05f, 0}},
              {HipsTurn, {0, 34, 0}},
              {RightHand, {0.6f, 0.14f, -0.1f}},
              {RightGrip, {-70, 50, 0}}}},
            {0.27f,
             {{Hips, {0, -0.06f, 0.09f}},
              {HipsTurn, {0, -30, 0}},
              {Spine, {16, -16, 0}},
              {RightHand, {-0.42f, -0.3f, 0.74f}},
              {RightGrip, {14, -70, 0}},
              {LeftHand, {-0.6f, 0.1f, 0.1f}},
              {LeftGrip, {-60, -50, 0}},
              {LeftFoot, {-0.016f, 0, 0.14f}}}},
            {0.44f,
             {{HipsTurn, {0, -32, 0}},
              {LeftHand, {-0.62f, 0.16f, 0}},
              {LeftGrip, {-70, -54, 0}},
              {LeftFoot, {-0.016f, 0, 0.14f}}}},
            {0.55f,
             {{Hips, {0, -0.07f, 0.13f}},
              {HipsTurn, {0, 34, 0}},
              {Spine, {18, 14, 0}},
              {LeftHand, {0.4f, -0.34f, 0.76f}},
              {LeftGrip, {14, 70, 0}},
              {RightHand, {0.34f, -0.6f, 0.2f}},
              {RightGrip, {10, 10, 0}},
              {LeftFoot, {-0.016f, 0, 0.16f}}}},
            {0.76f,
             {{Hips, {0, -0.07f, 0.13f}},
              {HipsTurn, {0, 36, 0}},
              {LeftHand, {0.42f, -0.38f, 0.72f}},
              {LeftGrip, {16, 74, 0}},
              {LeftFoot, {-0.016f, 0, 0.16f}}}},
            {1.2f, {}}};
  }
  if (manner == "fists") {
    return {{0.34f,
             {{Hips, {0, -0.05f, -0.06f}},
              {HipsTurn, {0, 44, 0}},
              {Spine, {6, 18, 0}},
              {RightHand, {0.5f, -0.1f, -0.42f}},
              {RightGrip, {-20, 20, 0}},
              {LeftHand, {-0.2f, -0.3f, 0.7f}}}},
            {0.45f,
             {{Hips, {0, -0.07f, 0.13f}},
              {HipsTurn, {0, -36, 0}},
              {Spine, {20, -22, 0}},
              {RightHand, {-0.26f, -0.16f, 0.94f}},
              {RightGrip, {-70, -10, 0}},
              {LeftHand, {-0.5f, -0.5f, -0.1f}},
              {RightFoot, {0.018f, 0, 0.1f}}}},
            {0.74f,
             {{Hips, {0, -0.07f, 0.13f}},
              {HipsTurn, {0, -38, 0}},
              {Spine, {20, -22, 0}},
              {RightHand, {-0.28f, -0.2f, 0.9f}},
              {RightGrip, {-70, -10, 0}},
              {RightFoot, {0.018f, 0, 0.1f}}}},
            {1.2f, {}}};
  }
  return {{0.28f,
           {{Hips, {0, -0.01f, -0.04f}},
            {HipsTurn, {0, 34, 0}},
            {Spine, {-4, 16, 0}},
            {RightHand, {0.56f, 0.22f, -0.16f}},
            {RightGrip, {-118, 34, 0}},
            {LeftFoot, {-0.016f, 0.015f, 0.07f}}}},
          {0.4f,
           {{Hips, {0, -0.05f, 0.09f}},
            {HipsTurn, {0, -18, 0}},
            {Spine, {18, -18, 0}},
            {RightHand, {-0.3f, -0.3f, 0.8f}},
            {RightGrip, {18, -34, 0}},
            {LeftHand, {-0.46f, -0.5f, 0.16f}},
            {LeftFoot, {-0.02f, 0, 0.15f}}}},
          {0.48f,
           {{HipsTurn, {0, -28, 0}},
            {RightHand, {-0.56f, -0.5f, 0.54f}},
            {RightGrip, {34, -72, 0}},
            {LeftFoot, {-0.02f, 0, 0.15f}}}},
          {0.7f,
           {{Hips, {0, -0.05f, 0.09f}},
            {HipsTurn, {0, -30, 0}},
            {Spine, {18, -18, 0}},
            {RightHand, {-0.58f, -0.54f, 0.5f}},
            {RightGrip, {36, -76, 0}},
            {LeftFoot, {-0.02f, 0, 0.15f}}}},
          {1.15f, {}}};
}

// --- from keys to a movement

// Runs through each key without passing beyond it in between.
float Through(const std::vector<std::pair<float, float>>& keys, float time) {
  if (time <= keys.front().first) return keys.front().second;
  if (time >= keys.back().first) return keys.back().second;
  size_t next = 1;
  while (keys[next].first < time) ++next;
  const auto slope = [&](size_t i) {
    if (i == 0 || i + 1 == keys.size()) return 0.0f;
    const float before = (keys[i].second - keys[i - 1].second) / (keys[i].first - keys[i - 1].first);
    const float after = (keys[i + 1].second - keys[i].second) / (keys[i + 1].first - keys[i].first);
    return before * after <= 0 ? 0.0f : 2 * before * after / (before + after);
  };
  const auto [from, a] = keys[next - 1];
  const auto [to, b] = keys[next];
  const float span = to - from, t = (time - from) / span, t2 = t * t, t3 = t2 * t;
  return a * (2 * t3 - 3 * t2 + 1) + slope(next - 1) * span * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) +
         slope(next) * span * (t3 - t2);
}

// Begins in the stance; what a key does not name goes on towards the next one that does, and back to the
// stance at the end unless the last key says otherwise.
std::function<Stance(float)> Play(const Stance& stance, const std::vector<Key>& keys) {
  std::array<std::array<std::vector<std::pair<float, float>>, 3>, ChannelCount> tracks;
  for (int channel = 0; channel < ChannelCount; ++channel) {
    for (int axis = 0; axis < 3; ++axis) tracks[channel][axis].emplace_back(0.0f, stance[channel][axis]);
  }
  for (const Key& key : keys) {
    const bool last = &key == &keys.back();
    for (int channel = 0; channel < ChannelCount; ++channel) {
      const auto named =
          std::ranges::find(key.set, static_cast<Channel>(channel), &std::pair<Channel, Vec3>::first);
      if (named == key.set.end() && !last) continue;
      const Vec3 value = named == key.set.end() ? stance[channel] : named->second;
      for (int axis = 0; axis < 3; ++axis) tracks[channel][axis].emplace_back(key.time, value[axis]);
    }
  }
  return [tracks](float time) {
    Stance now{};
    for (int channel = 0; channel < ChannelCount; ++channel) {
      for (int axis = 0; axis < 3; ++axis) now[channel][axis] = Through(tracks[channel][axis], time);
    }
    return now;
  };
}

// --- from a stance to bones

Quat Between(Vec3 from, Vec3 to) {
  from = Normalize(from);
  to = Normalize(to);
  const float cosine = glm::dot(from, to);
  if (cosine < -0.9999f) {
    const Vec3 across = Normalize(glm::cross(from, std::abs(from.x) < 0.9f ? Vec3(1, 0, 0) : Vec3(0, 0, 1)));
    return Quat(0, across.x, across.y, across.z);
  }
  const Vec3 axis = glm::cross(from, to);
  return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

class Puppet {
 public:
  explicit Puppet(const Figure& figure)
      : _skeleton(figure.skeleton), _body(figure.body), _h(figure.body.height) {}

  // Cloth and hair follow what moves; at the first call they hang still.
  void Pose(const Stance& stance, float wind);

  Vec3 hips;                                                 // where they are
  std::array<Quat, static_cast<size_t>(Bone::Count)> turns;  // in the figure's space

  Quat Local(Bone bone) const {
    return bone == Bone::Hips ? Of(bone)
                              : glm::inverse(turns[static_cast<size_t>(Skeleton::ParentOf(bone))]) *
                                    turns[static_cast<size_t>(bone)];
  }

 private:
  Quat& Of(Bone bone) { return turns[static_cast<size_t>(bone)]; }
  const Quat& Of(Bone bone) const { return turns[static_cast<size_t>(bone)]; }
  Vec3 PlaceOf(Bone bone) const;
  void Reach(Bone upper, Vec3 target, Vec3 bend);
  void Hang(Bone bone, Vec3 down, float stiff, float wind);

  const Skeleton& _skeleton;
  const Body& _body;
  float _h;
  struct Tip {
    Vec3 place = Vec3(0), speed = Vec3(0);
    bool known = false;
  };
  std::array<Tip, static_cast<size_t>(Bone::Count)> _tips;
};

Vec3 Puppet::PlaceOf(Bone bone) const {
  if (bone == Bone::Hips) return hips;
  const Bone parent = Skeleton::ParentOf(bone);
  return PlaceOf(parent) + Of(parent) * _skeleton.FromParent(bone);
}

// Bends a limb of two bones so that its end comes to the target, or as near as it can.
void Puppet::Reach(Bone upper, Vec3 target, Vec3 bend) {
  const auto lower = static_cast<Bone>(static_cast<int32_t>(upper) + 1),
             end = static_cast<Bone>(static_cast<int32_t>(upper) + 2);
  const Vec3 root = PlaceOf(upper), first = _skeleton.FromParent(lower), second = _skeleton.FromParent(end);
  const float a = glm::length(first), b = glm::length(second);
  const Vec3 way = Normalize(target - root);
  const float far =
      std::clamp(glm::length(target - root), std::abs(a - b) * 1.05f + 0.001f, (a + b) * 0.998f);
  const float along = (a * a - b * b + far * far) / (2 * far);
  const Vec3 aside = Normalize(bend - way * glm::dot(bend, way));
  const Vec3 joint = way * along + aside * std::sqrt(std::max(a * a - along * along, 0.0f));
  const Quat& parent = Of(Skeleton::ParentOf(upper));
  Of(upper) = Between(parent * first, joint) * parent;
  Of(lower) = Between(Of(upper) * second, way * far - joint) * Of(upper);
}

void Puppet::Hang(Bone bone, Vec3 down, float stiff, float wind) {
  const Quat& parent = Of(Skeleton::ParentOf(bone));
  const Vec3 root = PlaceOf(bone), held = parent * down;
  const float length = glm::length(down);
  const Vec3 rest =
      Normalize(Normalize(held) * stiff + Vec3(0.03f * wind, -1, -0.1f + 0.05f * wind) * (1 - stiff));
  Tip& tip = _tips[static_cast<size_t>(bone)];
  if (!std::exchange(tip.known, true)) tip.place = root + rest * length;
  constexpr int32_t steps = 4;
  for (int32_t step = 0; step < steps; ++step) {
    constexpr float seconds = 1 / Clip::Rate / steps;
    tip.speed += ((root + rest * length - tip.place) * 70.0f - tip.speed * 9.0f) * seconds;
    tip.place += tip.speed * seconds;
  }
  Vec3 way = Normalize(tip.place - root);
  // Never through the back.
  const Vec3 back = Of(Bone::Chest) * Vec3(0, 0, -1);
  const float through = glm::dot(way, back);
  if (through < 0.02f && _skeleton.At(bone).z < 0) way = Normalize(way + back * (0.02f - through));
  tip.place = root + way * length;
  Of(bone) = Between(held, way) * parent;
}

void Puppet::Pose(const Stance& stance, float wind) {
  hips = _skeleton.At(Bone::Hips) + stance[Hips] * _h;
  const Quat turned = FromEuler(stance[HipsTurn]);
  Of(Bone::Hips) = turned;
  const Vec3 bent = stance[Spine] + Vec3(_body.hunch, 0, 0);
  Of(Bone::Spine) = turned * FromEuler(bent * 0.45f);
  Of(Bone::Chest) = turned * FromEuler(bent);
  const Quat head = FromEuler(stance[Head]);
  Of(Bone::Neck) = glm::slerp(Of(Bone::Chest), head, 0.45f);
  Of(Bone::Head) = head;

  const float reach = 0.29f * _h * _body.arms;
  const auto palm = Vec3(0, -0.042f * _h * _body.hands, 0);
  const Quat rightGrip = FromEuler(stance[RightGrip]);
  const Vec3 right = PlaceOf(Bone::RightUpperArm) + stance[RightHand] * reach;
  Reach(Bone::RightUpperArm, right, {0.75f, -0.7f, -0.55f});
  Of(Bone::RightHand) = rightGrip;

  Quat leftGrip = FromEuler(stance[LeftGrip]);
  Vec3 left = PlaceOf(Bone::LeftUpperArm) + stance[LeftHand] * reach;
  const float joined = Clamp01(stance[Join].x);
  if (joined > 0) {
    const Vec3 held = PlaceOf(Bone::RightHand) + rightGrip * (palm + Vec3(0, 0, stance[Join].y * _h));
    leftGrip = glm::slerp(leftGrip, rightGrip, joined);
    left = glm::mix(left, held - leftGrip * palm, joined);
  }
  Reach(Bone::LeftUpperArm, left, {-0.75f, -0.7f, -0.55f});
  Of(Bone::LeftHand) = leftGrip;

  const auto step = [&](Bone leg, Bone foot, Vec3 place, Vec3 turn) {
    const Quat flat = FromEuler(turn);
    Reach(leg, _skeleton.At(foot) + place * _h, flat * Vec3(0, 0.1f, 1));
    Of(foot) = flat;
  };
  step(Bone::RightUpperLeg, Bone::RightFoot, stance[RightFoot], stance[RightFootTurn]);
  step(Bone::LeftUpperLeg, Bone::LeftFoot, stance[LeftFoot], stance[LeftFootTurn]);

  Hang(Bone::Cloak, _skeleton.FromParent(Bone::CloakMiddle), 0.75f, wind * 0.5f);
  Hang(Bone::CloakMiddle, _skeleton.FromParent(Bone::CloakEnd), 0.45f, wind);
  Hang(Bone::CloakEnd, {0, -0.25f * _h, -0.02f * _h}, 0.35f, wind * 1.6f);
  Hang(Bone::Tail, _skeleton.FromParent(Bone::TailEnd), 0.5f, wind);
  Hang(Bone::TailEnd, {0, -0.2f * _h, -0.02f * _h}, 0.3f, wind * 1.6f);
}

std::string PathOf(Bone bone) {
  const std::string name = boneNames[static_cast<size_t>(bone)];
  return bone == Bone::Hips ? name : PathOf(Skeleton::ParentOf(bone)) + "/" + name;
}

Clip Record(const Figure& figure, float length, bool loops, const std::function<Stance(float)>& stances) {
  Clip clip;
  clip.length = length;
  clip.loops = loops;
  for (size_t bone = 0; bone < boneNames.size(); ++bone)
    clip.tracks.push_back({PathOf(static_cast<Bone>(bone)), {}, {}, {}});
  const auto frames = RoundToInt(length * Clip::Rate);
  Puppet puppet(figure);
  // A loop is played until its cloth has settled into it, and recorded then.
  const int32_t before = loops ? 3 * frames : 20;
  for (int32_t frame = -before; frame <= frames; ++frame) {
    const int32_t at = loops ? (frame % frames + frames) % frames : std::max(frame, 0);
    const float time = static_cast<float>(at) / Clip::Rate;
    puppet.Pose(stances(time), std::sin(static_cast<float>(at) / static_cast<float>(frames) * full *
                                        (loops && length > 3 ? 2 : 1)));
    if (frame < 0) continue;
    clip.tracks[0].positions.push_back(puppet.hips);
    for (size_t bone = 0; bone < boneNames.size(); ++bone) {
      clip.tracks[bone].rotations.push_back(puppet.Local(static_cast<Bone>(bone)));
    }
  }
  return clip;
}

// --- the movements that all share

Clip Breathe(const Figure& figure, const Stance& stance, bool proud) {
  constexpr float length = 4;
  return Record(figure, length, true, [=](float time) {
    const float t = time / length * full, breath = std::sin(t * 2), sway = std::sin(t);
    Stance now = stance;
    now[Hips] += Vec3(0.006f * sway, -0.003f + 0.003f * breath, 0);
    now[Spine] += Vec3(-1.6f * breath - (proud ? 5 : 0), 0, 1.2f * sway);
    now[Head] += Vec3(1.2f * std::sin(t * 2 - 0.8f) - (proud ? 4 : 0), 5 * std::sin(t - 0.6f), 0);
    now[RightHand] += Vec3(0.008f, 0.018f, 0.006f) * std::sin(t * 2 - 0.5f);
    now[LeftHand] += Vec3(-0.008f, 0.018f, 0.006f) * std::sin(t * 2 - 0.7f);
    now[RightGrip].x += 1.2f * std::sin(t * 2 - 0.9f);
    now[LeftGrip].x += 1.6f * std::sin(t * 2 - 1.1f);
    return now;
  });
}

Clip Stride(const Figure& figure, const Stance& stance, float length, float stride, float lift) {
  return Record(figure, length, true, [=](float time) {
    const float t = time / length;
    Stance now = stance;
    const auto foot = [&](Channel place, Channel turn, float phase, float side) {
      const float p = phase - std::floor(phase);
      const bool down = p < 0.56f;
      const float swing = down ? 0 : (p - 0.56f) / 0.44f;
      const float z = down ? 0.5f - p / 0.56f : -0.5f + swing * swing * (3 - 2 * swing);
      now[place] = Vec3(-0.012f * side, std::sin(swing * full / 2) * lift, z * stride);
      now[turn] = Vec3(down ? std::max(0.0f, p - 0.38f) * 150 : 27 - 52 * swing, 4 * side, 0);
    };
    foot(RightFoot, RightFootTurn, t, 1);
    foot(LeftFoot, LeftFootTurn, t + 0.5f, -1);
    const float round = t * full;
    now[Hips] = Vec3(0.008f * std::sin(round), -0.022f + 0.01f * std::cos(round * 2), 0);
    now[HipsTurn] = Vec3(stride > 0.4f ? 9 : 2, -7 * std::cos(round), 0);
    now[Spine] = Vec3(3 + 1.5f * std::cos(round * 2), 11 * std::cos(round), 0);
    now[Head] = Vec3(1, 0, 0);
    const float swing = std::cos(round);
    if (stance[Join].x == 0) {
      now[RightHand] += Vec3(0, 0.03f, 0.2f) * -swing * (stance[RightGrip].x < -80 ? 0.35f : 1.0f);
      now[LeftHand] += Vec3(0, 0.03f, 0.24f) * swing;
    }
    return now;
  });
}

std::vector<Key> Recoil(float strength) {
  return {{0.09f,
           {{Hips, {0, -0.03f * strength, -0.06f * strength}},
            {HipsTurn, {-6 * strength, 26, 0}},
            {Spine, {-16 * strength, 14, 0}},
            {Head, {14 * strength, -12, 0}}}},
          {0.24f,
           {{Hips, {0, -0.045f * strength, -0.07f * strength}},
            {Spine, {12 * strength, 8, 0}},
            {Head, {16, 0, 0}},
            {RightFoot, {0.02f, 0, -0.11f * strength}}}},
          {0.62f, {}}};
}

std::vector<Key> Fall(const Stance& stance) {
  Key knees{0.55f,
            {{Hips, {0, -0.2f, -0.05f}},
             {HipsTurn, {8, 10, 0}},
             {Spine, {24, 0, 0}},
             {Head, {38, 6, 0}},
             {RightHand, {0.3f, -0.86f, 0.1f}},
             {RightGrip, {40, 10, 0}},
             {LeftHand, {-0.3f, -0.86f, 0.2f}},
             {LeftGrip, {40, -10, 0}},
             {Join, {0, 0, 0}},
             {RightFoot, {0.03f, 0.01f, -0.14f}},
             {RightFootTurn, {50, 20, 0}},
             {LeftFoot, {-0.03f, 0, 0.02f}}}};
  Key ground{1.15f,
             {{Hips, {0.05f, -0.4f, -0.1f}},
              {HipsTurn, {-78, 16, 0}},
              {Spine, {-4, 0, 0}},
              {Head, {-70, 34, 0}},
              {RightHand, {0.86f, 0.1f, -0.3f}},
              {RightGrip, {0, 76, 0}},
              {LeftHand, {-0.8f, 0.1f, -0.34f}},
              {LeftGrip, {0, -70, 0}},
              {Join, {0, 0, 0}},
              {RightFoot, {0.07f, 0.01f, 0.3f}},
              {RightFootTurn, {-66, 30, 0}},
              {LeftFoot, {-0.05f, 0.02f, 0.12f}},
              {LeftFootTurn, {-8, -14, 0}}}};
  Key rest = ground;
  rest.time = 1.7f;
  static_cast<void>(stance);
  return {{0.12f, {{Spine, {-14, 10, 0}}, {Head, {-16, 0, 0}}, {Hips, {0, -0.01f, -0.04f}}}},
          knees,
          ground,
          rest};
}

std::vector<Key> Triumph(const std::string& manner) {
  const bool upright = manner == "spear" || manner == "staff" || manner == "heavy" || manner == "sword";
  const Vec3 grip = upright ? Vec3(-92, 0, 0) : Vec3(-70, 10, 0);
  const std::vector<std::pair<Channel, Vec3>> raised = {{Hips, {0, 0.004f, 0}},
                                                        {HipsTurn, {0, 6, 0}},
                                                        {Spine, {-9, 4, 0}},
                                                        {Head, {-14, 4, 0}},
                                                        {RightHand, {0.26f, 0.86f, 0.24f}},
                                                        {RightGrip, grip},
                                                        {LeftHand, {-0.46f, -0.66f, 0.1f}},
                                                        {LeftGrip, {20, 30, 0}},
                                                        {Join, {0, 0, 0}},
                                                        {RightFoot, {0.03f, 0, -0.01f}},
                                                        {LeftFoot, {-0.03f, 0, 0.02f}}};
  return {{0.3f, {{Hips, {0, -0.045f, 0}}, {Spine, {12, 0, 0}}, {Head, {10, 0, 0}}}},
          {0.62f, raised},
          {1.7f, raised},
          {2.4f, {}}};
}

std::vector<Key> Gather() {
  return {{0.5f,
           {{Hips, {0, -0.03f, 0}},
            {Spine, {10, 0, 0}},
            {Head, {12, 0, 0}},
            {LeftHand, {0.16f, -0.46f, 0.56f}},
            {LeftGrip, {-60, 30, 0}}}},
          {0.85f,
           {{Hips, {0, 0.008f, 0}},
            {Spine, {-12, 0, 0}},
            {Head, {-16, 0, 0}},
            {LeftHand, {-0.5f, 0.66f, 0.4f}},
            {LeftGrip, {-96, 0, 0}}}},
          {1.25f,
           {{Hips, {0, 0.006f, 0}},
            {Spine, {-11, 0, 0}},
            {Head, {-15, 0, 0}},
            {LeftHand, {-0.52f, 0.64f, 0.4f}},
            {LeftGrip, {-96, 0, 0}}}},
          {1.7f, {}}};
}

std::vector<Key> Speak() {
  return {{0.5f,
           {{Head, {-4, 10, 0}},
            {LeftHand, {-0.3f, -0.34f, 0.62f}},
            {LeftGrip, {-50, -10, 0}},
            {Spine, {2, -6, 0}}}},
          {1.0f,
           {{Head, {6, -4, 0}},
            {LeftHand, {-0.42f, -0.4f, 0.56f}},
            {LeftGrip, {-40, -24, 0}},
            {Spine, {4, 4, 0}}}},
          {1.6f, {{Head, {-2, 6, 4}}, {LeftHand, {-0.24f, -0.3f, 0.66f}}, {LeftGrip, {-56, 0, 0}}}},
          {2.4f, {}}};
}

}  // namespace

std::vector<std::pair<std::string, Clip>> MakeMoves(const Figure& figure) {
  const std::string& manner = figure.manner;
  const Stance stance = StandingWith(manner);
  std::vector<std::pair<std::string, Clip>> moves;
  const auto add = [&](const char* name, Clip clip) { moves.emplace_back(name, std::move(clip)); };
  const auto play = [&](const char* name, const std::vector<Key>& keys) {
    add(name,
        Record(figure, std::round(keys.back().time * Clip::Rate) / Clip::Rate, false, Play(stance, keys)));
  };
  add("Idle", Breathe(figure, stance, false));
  add("Proud", Breathe(figure, stance, true));
  add("Walk", Stride(figure, stance, 1.1f, 0.3f, 0.05f));
  add("Run", Stride(figure, stance, 0.7f, 0.56f, 0.1f));
  play("Attack", BlowWith(manner));
  play("Cast", Gather());
  play("Hit", Recoil(1));
  play("HardHit", Recoil(1.7f));
  play("Death", Fall(stance));
  play("Victory", Triumph(manner));
  play("Speak", Speak());
  // Down from the air, and softly into the knees.
  Stance air = stance;
  air[Hips] = {0, 0.7f, 0};
  air[RightFoot] += Vec3(0, 0.62f, -0.06f);
  air[LeftFoot] += Vec3(0, 0.66f, 0);
  air[RightHand] += Vec3(0.2f, 0.5f, 0);
  air[LeftHand] += Vec3(-0.2f, 0.5f, 0);
  std::vector<std::pair<Channel, Vec3>> stand;
  for (int channel = 0; channel < ChannelCount; ++channel)
    stand.emplace_back(static_cast<Channel>(channel), stance[channel]);
  Key touch{0.3f, stand}, sink{0.42f, stand}, rise{0.95f, stand};
  sink.set[Hips].second = {0, -0.14f, 0};
  sink.set[Spine].second = {26, 0, 0};
  add("Land", Record(figure, 0.9666667f, false, Play(air, {touch, sink, rise})));
  return moves;
}
