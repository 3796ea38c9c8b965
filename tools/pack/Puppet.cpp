#include "tools/pack/Puppet.h"

#include <set>

namespace {

constexpr float percent = 0.01f;
const Quat unturned(1, 0, 0, 0);

Bone Below(Bone bone, int32_t steps) {
  return static_cast<Bone>(static_cast<int32_t>(bone) + steps);
}

Bone CarrierOf(const Mesh& mesh, size_t vertex) {
  return static_cast<Bone>(mesh.Weights()[vertex].bones[0]);
}

Vec3 Within(Vec3 point, Vec3 center, float radius) {
  return MoveTowards(center, point, radius);
}

}  // namespace

Puppet::Puppet(const Figure& figure)
    : _figure(figure),
      _skeleton(figure.skeleton),
      _h(figure.body.height),
      _arm(Distance(_skeleton.At(Bone::LeftUpperArm), _skeleton.At(Bone::LeftHand))),
      _leg(_skeleton.At(Bone::LeftUpperLeg).y) {
  _scales.fill(Vec3(1));
  MeasureBody();
  MeasureHand(_right);
  MeasureHand(_left);
}

void Puppet::MeasureBody() {
  const Body& body = _figure.body;
  const float head = body.HeadHeight(), thigh = 0.056f * (0.4f + 0.6f * body.girth);
  _bulks = {{Bone::Hips, Vec3(0), Vec3(0.1f * body.hips, 0.1f, 0.078f * body.girth) * _h},
            {Bone::Spine, Vec3(0, 0.02f, 0) * _h, Vec3(0.088f * body.girth, 0.11f, 0.076f * body.girth) * _h},
            {Bone::Chest, Vec3(0, 0.045f, 0.006f) * _h,
             Vec3(0.114f * body.shoulders, 0.11f, 0.086f * body.girth) * _h},
            {Bone::Head, Vec3(0, 0.5f, 0.03f) * head, Vec3(0.44f, 0.62f, 0.5f) * head}};
  for (const Bone leg : {Bone::LeftUpperLeg, Bone::RightUpperLeg})
    _bulks.push_back({leg, Vec3(0, -0.22f * _leg, 0), Vec3(thigh * _h, 0.34f * _leg, thigh * _h)});

  const Mesh& mesh = *_figure.mesh;
  for (size_t i = 0; i < mesh.Positions().size(); ++i) {
    const Vec3 point = mesh.Positions()[i];
    const bool onTheTrunk = CarrierOf(mesh, i) == Bone::Chest && point.y < _skeleton.At(Bone::Neck).y;
    if (onTheTrunk) _back = std::max(_back, -point.z);
  }
}

// A shaft has corners only at its ends, so this also measures points along its edges.
void Puppet::MeasureHand(Hand& hand) const {
  const Mesh& mesh = *_figure.mesh;
  const Bone bone = Below(hand.arm, 2);
  const float apart = 0.05f * _h;
  std::set<std::array<int32_t, 3>> cells;
  const std::vector<uint32_t>& corners = mesh.Triangles();
  for (size_t i = 0; i < corners.size(); ++i) {
    if (CarrierOf(mesh, corners[i]) != bone) continue;
    const Vec3 from = mesh.Positions()[corners[i]],
               to = mesh.Positions()[corners[i % 3 == 2 ? i - 2 : i + 1]];
    for (float far = 0; far <= Distance(from, to); far += apart) {
      const Vec3 point = MoveTowards(from, to, far) - _skeleton.At(bone), cell = point / apart;
      if (cells.insert({RoundToInt(cell.x), RoundToInt(cell.y), RoundToInt(cell.z)}).second)
        hand.points.push_back(point);
    }
  }
}

void Puppet::Take(const Stance& stance, float gust) {
  _whole = FromEuler(stance[Channel::Turn]);
  PlaceHips(stance);
  PlaceHem();
  PlaceTrunk(stance);
  PlaceArms(stance);
  PlaceString(stance[Channel::Draw].x * percent);
  PlaceLooseParts(stance, gust);
}

Pose Puppet::Local(Bone bone) const {
  if (bone == Bone::Hips) return {PlaceOf(bone), TurnOf(bone)};
  const Bone parent = Skeleton::ParentOf(bone);
  const Quat back = Inverse(TurnOf(parent));
  return {back * (PlaceOf(bone) - PlaceOf(parent)), back * TurnOf(bone), _scales[static_cast<size_t>(bone)]};
}

// --- legs and trunk

Puppet::Foothold Puppet::FootholdOf(Bone foot, Vec3 place, Vec3 toes) const {
  const Vec3 ankle = _skeleton.At(foot);
  const float sole = _figure.body.FootLength();
  const Vec3 pivot(0, -ankle.y, toes.x > 0 ? 0.75f * sole : -0.25f * sole);
  const Quat turn = FromEuler(toes);
  const Vec3 stride(_figure.body.stride, 1, _figure.body.stride);
  return {ankle + place * stride * (_leg * percent) + FromEuler({0, toes.y, 0}) * pivot - turn * pivot, turn};
}

void Puppet::PlaceHips(const Stance& stance) {
  const Foothold right = FootholdOf(Bone::RightFoot, stance[Channel::RightFoot], stance[Channel::RightToes]);
  const Foothold left = FootholdOf(Bone::LeftFoot, stance[Channel::LeftFoot], stance[Channel::LeftToes]);
  const Quat waist = FromEuler(stance[Channel::Waist]);
  const Vec3 stride(_figure.body.stride, 1, _figure.body.stride);
  Vec3 hips = _skeleton.At(Bone::Hips) + stance[Channel::Hips] * stride * (_leg * percent);
  hips.y = Lerp(hips.y, _back * 0.85f, stance[Channel::Down].x * percent);

  const float longest = Distance(_skeleton.At(Bone::LeftUpperLeg), _skeleton.At(Bone::LeftFoot)) * 0.995f;
  for (const auto& [leg, ankle] :
       {std::pair(Bone::RightUpperLeg, right.ankle), {Bone::LeftUpperLeg, left.ankle}}) {
    const Vec3 away = hips + waist * _skeleton.FromParent(leg) - ankle;
    const float highest = std::sqrt(std::max(longest * longest - away.x * away.x - away.z * away.z, 0.0f));
    hips.y -= std::max(away.y - highest, 0.0f);
  }

  _places[static_cast<size_t>(Bone::Hips)] =
      stance[Channel::Air] * percent + FromEuler({0, stance[Channel::Turn].y, 0}) * hips;
  _turns[static_cast<size_t>(Bone::Hips)] = _whole * waist;
  PlaceLeg(Bone::RightUpperLeg, right, hips);
  PlaceLeg(Bone::LeftUpperLeg, left, hips);
}

void Puppet::PlaceLeg(Bone leg, const Foothold& foothold, Vec3 hipsOnTheGround) {
  const Vec3 toes = Cross(foothold.turn * Vec3(1, 0, 0), Vec3(0, 1, 0));
  const Vec3 knee = TurnOf(Bone::Hips) * Vec3(0, 0.2f, 1) + _whole * toes;
  Reach(leg, PlaceOf(Bone::Hips) + _whole * (foothold.ankle - hipsOnTheGround), knee);
  Turn(Below(leg, 2), _whole * foothold.turn);
}

// A robe hides the knees, so it points at the feet. Its length is their distance from the hips, and its width
// the distance between them.
void Puppet::PlaceHem() {
  const Vec3 left = PlaceOf(Bone::LeftFoot), right = PlaceOf(Bone::RightFoot);
  const Vec3 down = Lerp(left, right, 0.5f) - PlaceOf(Bone::Hips);
  const Quat turn = FromToRotation(_whole * Vec3(0, -1, 0), down) * _whole;
  const Vec3 apart = glm::abs(Inverse(turn) * (right - left)) / _leg;
  const float length = Length(down) / (_skeleton.At(Bone::Hips).y - _skeleton.At(Bone::LeftFoot).y);
  Turn(Bone::Hem, turn);
  _scales[static_cast<size_t>(Bone::Hem)] = {std::max(1.0f, 0.6f + apart.x), length,
                                             std::max(1.0f, 0.8f + apart.z * 1.3f)};
}

void Puppet::PlaceTrunk(const Stance& stance) {
  const float hunch = _figure.body.hunch * (1 - stance[Channel::Down].x * percent);
  const Vec3 bent = stance[Channel::Spine] + Vec3(hunch, 0, 0);
  Turn(Bone::Spine, TurnOf(Bone::Hips) * FromEuler(bent * 0.45f));
  Turn(Bone::Chest, TurnOf(Bone::Hips) * FromEuler(bent));
  const Quat head = _whole * FromEuler(stance[Channel::Head]);
  Turn(Bone::Neck, Slerp(TurnOf(Bone::Chest), head, 0.45f));
  Turn(Bone::Head, head);
}

// --- arms

void Puppet::PlaceArms(const Stance& stance) {
  const auto wristOf = [&](Bone arm, Channel hand) {
    return JointOf(arm) + _whole * stance[hand] * (_arm * percent);
  };
  const float joined = Clamp01(stance[Channel::Join].x * percent);
  const Vec3 apart(0, 0, stance[Channel::Join].y * percent * _arm);

  Vec3 right = wristOf(Bone::RightUpperArm, Channel::Right);
  Quat rightGrip = _whole * FromEuler(stance[Channel::RightGrip]);
  // A thing in both hands must be where the left arm can reach it, around the chest.
  const Vec3 wanted = right + rightGrip * apart;
  const Vec3 leftShoulder = JointOf(Bone::LeftUpperArm);
  Vec3 shared = wanted;
  for (int32_t push = 0; push < 4; ++push) {
    shared = Within(shared, leftShoulder, _arm * 0.97f);
    shared += WayOutOfTheBody(Lerp(leftShoulder, shared, 0.65f), 0.02f * _h) * 1.5f;
  }
  right += (shared - wanted) * joined;
  GiveWay(_right, right, rightGrip);
  PlaceArm(_right, right, rightGrip);

  Vec3 left =
      Lerp(wristOf(Bone::LeftUpperArm, Channel::Left), PlaceOf(Bone::RightHand) + rightGrip * apart, joined);
  Quat leftGrip = Slerp(_whole * FromEuler(stance[Channel::LeftGrip]), rightGrip, joined);
  GiveWay(_left, left, leftGrip);
  PlaceArm(_left, left, leftGrip);
}

Vec3 Puppet::WayOutOfTheBody(Vec3 point, float radius) const {
  Vec3 way(0);
  for (const Bulk& bulk : _bulks) {
    const Vec3 away = point - PlaceOf(bulk.bone);
    if (Dot(away, away) > 0.11f * _h * _h) continue;
    const Vec3 half = bulk.half + radius,
               inside = (glm::conjugate(TurnOf(bulk.bone)) * away - bulk.center) / half;
    if (Dot(inside, inside) >= 1) continue;
    const Vec3 outward = Normalize(inside / half);
    const Vec3 out = outward * Dot((Normalize(inside) - inside) * half, outward);
    if (Length(out) > Length(way)) way = TurnOf(bulk.bone) * out;
  }
  return way;
}

// Pushes the deepest point out of the body, several times. If it is far from the wrist, this turns the hand
// more than it moves it. Starting with a part of the last frame's result keeps the hand on the same side.
void Puppet::GiveWay(Hand& hand, Vec3& wrist, Quat& grip) const {
  constexpr int32_t pushes = 8;
  constexpr float kept = 0.55f;
  const float inertia = 0.05f * _h * _h;
  const Vec3 wantedWrist = wrist, shoulder = JointOf(hand.arm);
  const Quat wantedGrip = grip;
  wrist += hand.shift * kept;
  grip = Slerp(unturned, hand.tilt, kept) * grip;
  for (int32_t push = 0; push < pushes; ++push) {
    wrist = Within(wrist, shoulder, _arm * 0.99f);
    const glm::mat3 turn = glm::mat3_cast(grip);
    Vec3 way = WayOutOfTheBody(wrist, 0.03f * _h), lever(0);
    for (const Vec3& point : hand.points) {
      const Vec3 turned = turn * point, place = wrist + turned;
      const Vec3 out = place.y < 0.01f ? Vec3(0, 0.01f - place.y, 0) : WayOutOfTheBody(place, 0.008f * _h);
      if (Dot(out, out) > Dot(way, way)) std::tie(way, lever) = std::pair(out, turned);
    }
    if (Length(way) < 0.002f) break;
    const Vec3 axis = Cross(lever, Normalize(way));
    const float force = Length(way) / (1 + Dot(axis, axis) / inertia);
    wrist += Normalize(way) * force;
    grip = AngleAxis(Degrees(force * Length(axis) / inertia), axis) * grip;
  }
  hand.shift = wrist - wantedWrist;
  hand.tilt = grip * Inverse(wantedGrip);
}

// The elbow hangs down, but is lifted outward and forward until the body is not in its way.
void Puppet::PlaceArm(const Hand& hand, Vec3 wrist, Quat grip) {
  constexpr int32_t tries = 12;
  const Quat chest = TurnOf(Bone::Chest);
  const Vec3 reach = Inverse(chest) * (wrist - JointOf(hand.arm)) / _arm;
  Vec3 bend(0.7f * hand.side, -0.7f, -0.55f + std::max(reach.y - reach.x * hand.side, 0.0f));
  for (int32_t attempt = 0; attempt < tries; ++attempt) {
    Reach(hand.arm, wrist, chest * bend);
    const Vec3 elbow = PlaceOf(Below(hand.arm, 1));
    const float depth = Length(WayOutOfTheBody(elbow, 0.012f * _h)) +
                        Length(WayOutOfTheBody(Lerp(elbow, wrist, 0.5f), 0.012f * _h));
    if (depth < 0.002f) break;
    bend += Vec3(hand.side, 0.5f, 0.6f) * std::min(depth * 8, 0.25f);
  }
  Turn(Below(hand.arm, 2), grip);
}

void Puppet::PlaceString(float drawn) {
  const Vec3 palm = _figure.body.Palm();
  const Vec3 bow = PlaceOf(Bone::LeftHand) + TurnOf(Bone::LeftHand) * palm;
  const Vec3 fingers = PlaceOf(Bone::RightHand) + TurnOf(Bone::RightHand) * palm;
  const Vec3 nock = Lerp(JointOf(Bone::Nock), fingers, drawn);
  _places[static_cast<size_t>(Bone::Nock)] = nock;
  _turns[static_cast<size_t>(Bone::Nock)] =
      FromToRotation(TurnOf(Bone::LeftHand) * Vec3(0, 0, 1), bow - nock) * TurnOf(Bone::LeftHand);
  _scales[static_cast<size_t>(Bone::Nock)] = Vec3(drawn > 0.3f ? 1 : 0.01f);
}

// --- loose parts

void Puppet::PlaceLooseParts(const Stance& stance, float gust) {
  const Vec3 wings = stance[Channel::Wings] + Vec3(3, 2, 0) * gust;
  Turn(Bone::LeftWing, TurnOf(Bone::Chest) * FromEuler({0, wings.x, -wings.y}));
  Turn(Bone::RightWing, TurnOf(Bone::Chest) * FromEuler({0, -wings.x, wings.y}));

  const Vec3 blown = Vec3(0, stance[Channel::Wind].y, -stance[Channel::Wind].x) * (2 * percent);
  const Vec3 breeze = Vec3(0.03f, 0, 0.05f) * gust;
  Hang(Bone::Cloak, _skeleton.FromParent(Bone::CloakMiddle), 0.75f, blown + breeze * 0.5f);
  Hang(Bone::CloakMiddle, _skeleton.FromParent(Bone::CloakEnd), 0.45f, blown + breeze);
  Hang(Bone::CloakEnd, {0, -0.25f * _h, -0.02f * _h}, 0.35f, blown + breeze * 1.6f);
  Hang(Bone::Tail, _skeleton.FromParent(Bone::TailEnd), 0.5f, blown + breeze);
  Hang(Bone::TailEnd, {0, -0.2f * _h, -0.02f * _h}, 0.3f, blown + breeze * 1.6f);

  for (const Bone bone : {Bone::Lids, Bone::Eyes}) Turn(bone, TurnOf(Bone::Head));
  const float closed = Clamp01(stance[Channel::Lids].x * percent) * _figure.lids;
  _places[static_cast<size_t>(Bone::Lids)] += TurnOf(Bone::Head) * Vec3(0, -closed, closed * 0.2f);
  const Vec3 gaze = glm::clamp(stance[Channel::Gaze] * percent, -1.0f, 1.0f) * _figure.body.HeadHeight();
  _places[static_cast<size_t>(Bone::Eyes)] += TurnOf(Bone::Head) * Vec3(0.02f * gaze.x, 0.012f * gaze.y, 0);
}

void Puppet::Hang(Bone bone, Vec3 down, float stiff, Vec3 wind) {
  const Quat parent = TurnOf(Skeleton::ParentOf(bone));
  const Vec3 root = JointOf(bone), held = parent * down;
  const float length = Length(down);
  const Vec3 rest = Normalize(Normalize(held) * stiff + (Vec3(0, -1, -0.1f) + wind) * (1 - stiff));
  Cloth& cloth = _cloth[static_cast<size_t>(bone)];
  if (!std::exchange(cloth.known, true)) cloth.tip = root + rest * length;
  constexpr int32_t steps = 4;
  for (int32_t step = 0; step < steps; ++step) {
    constexpr float seconds = 1 / Clip::Rate / steps;
    cloth.speed += ((root + rest * length - cloth.tip) * 110.0f - cloth.speed * 11.0f) * seconds;
    cloth.tip += cloth.speed * seconds;
  }
  // It trails by little more than a right angle, and does not go through the back or the ground.
  Vec3 way = MoveTowards(rest, Normalize(cloth.tip - root), 1.1f);
  const Vec3 back = TurnOf(Bone::Chest) * Vec3(0, 0, -1);
  way = Normalize(way + back * std::max(0.02f - Dot(way, back), 0.0f));
  way.y = std::max(way.y, (0.03f - root.y) / length);
  way = Normalize(way);
  cloth.tip = root + way * length;
  Turn(bone, FromToRotation(held, way) * parent);
}

// --- bones

Vec3 Puppet::JointOf(Bone bone) const {
  const Bone parent = Skeleton::ParentOf(bone);
  return PlaceOf(parent) + TurnOf(parent) * _skeleton.FromParent(bone);
}

void Puppet::Turn(Bone bone, Quat turn) {
  _places[static_cast<size_t>(bone)] = JointOf(bone);
  _turns[static_cast<size_t>(bone)] = turn;
}

// Bends a limb of two bones so that its end reaches the target, or gets as near as it can.
void Puppet::Reach(Bone upper, Vec3 target, Vec3 bend) {
  const Bone lower = Below(upper, 1);
  const Vec3 root = JointOf(upper), first = _skeleton.FromParent(lower),
             second = _skeleton.FromParent(Below(upper, 2));
  const float a = Length(first), b = Length(second);
  const Vec3 way = Normalize(target - root);
  const float far = std::clamp(Distance(target, root), std::abs(a - b) * 1.05f + 0.001f, (a + b) * 0.998f);
  const float along = (a * a - b * b + far * far) / (2 * far);
  const Vec3 aside = Normalize(bend - way * Dot(bend, way));
  const Vec3 joint = way * along + aside * std::sqrt(std::max(a * a - along * along, 0.0f));
  const Quat parent = TurnOf(Skeleton::ParentOf(upper));
  Turn(upper, FromToRotation(parent * first, joint) * parent);
  Turn(lower, FromToRotation(TurnOf(upper) * second, way * far - joint) * TurnOf(upper));
}
