#include "tools/pack/Skull.h"

// The places of a cut's corners, as fractions of its half width and half depth.
static constexpr float narrow = 0.6f, wide = 0.959f;

Skull::Skull(const Build& build, float girth) : _length(build.length) {
  const auto put = [this](float y, float x, float z, float forward) {
    _cuts.push_back({y, Vec2(x, z), forward});
  };
  put(Low(-0.05f), 0.12f * build.chin * girth, 0.12f, 0.205f);
  put(Low(0.05f), 0.1f * (build.jaw + build.chin) * girth, 0.225f, 0.135f);
  put(Low(0.2f), 0.29f * build.jaw * girth, 0.325f, 0.055f);
  put(0.36f, 0.338f * build.cheeks, 0.365f, 0.025f);
  put(0.56f, 0.345f * build.brow, 0.385f, 0.012f);
  put(0.72f, 0.345f * build.brow, 0.4f, 0);
  put(0.9f, 0.27f * build.brow, 0.32f, -0.02f);
  put(0.98f, 0.12f, 0.15f, -0.02f);
}

Skull::Cut Skull::CutAt(float y) const {
  size_t above = 1;
  while (above + 1 < _cuts.size() && _cuts[above].y < y) ++above;
  const Cut &a = _cuts[above - 1], &b = _cuts[above];
  const float t = Clamp01((y - a.y) / (b.y - a.y));
  return {y, glm::mix(a.half, b.half, t), Lerp(a.forward, b.forward, t)};
}

Vec3 Skull::Face(float x, float y, float out) const {
  const Cut cut = CutAt(y);
  const float aside = std::max(std::abs(x) / cut.half.x - narrow, 0.0f);
  return {x, y, cut.forward + cut.half.y * (wide - aside) + out};
}

Vec3 Skull::Around(float turn, float y, float out) const {
  constexpr std::array<Vec2, 6> corners = {Vec2(0, wide),       Vec2(narrow, wide),  Vec2(wide, narrow),
                                           Vec2(wide, -narrow), Vec2(narrow, -wide), Vec2(0, -wide)};
  constexpr std::array<float, 6> turns = {0, 0.5f, 1.5f, 2.5f, 3.5f, 4};
  const float aside = std::min(std::abs(turn), 4.0f);
  size_t next = 1;
  while (aside > turns[next]) ++next;
  const Vec2 corner =
      glm::mix(corners[next - 1], corners[next], (aside - turns[next - 1]) / (turns[next] - turns[next - 1]));
  const Cut cut = CutAt(std::max(y, 0.45f));
  const Vec3 place(std::copysign(corner.x, turn) * cut.half.x, y, cut.forward + corner.y * cut.half.y);
  const Vec3 outward = place - Vec3(0, std::min(y, 0.6f), 0);
  return place + outward * (out / std::max(glm::length(outward), 0.01f));
}
