// The picture that covers a land: meadows, fields, roads and water, and the shadows of everything that stands
// there.

#include "tools/pack/Land.h"

namespace {

constexpr float pixelsPerUnit = 8;

// 0 outside of an edge and 1 inside, with a transition of about a pixel.
float Within(float inside) {
  return Clamp01(inside * pixelsPerUnit * 0.8f + 0.5f);
}

Color Shaded(Color color, float by) {
  return {color.r * by, color.g * by, color.b * (by + (1 - by) * 0.3f), 1};
}

// A field or a square: [x, z, width, depth, turn, color, color of its furrows]
struct Patch {
  explicit Patch(const Json::Value& numbers)
      : at(numbers[0].AsFloat(), numbers[1].AsFloat()),
        half(numbers[2].AsFloat() / 2, numbers[3].AsFloat() / 2),
        along(std::sin(Radians(numbers[4].AsFloat())), std::cos(Radians(numbers[4].AsFloat()))) {}

  Vec2 Own(Vec2 point) const { return {Dot(point - at, Vec2(along.y, -along.x)), Dot(point - at, along)}; }
  float Inside(Vec2 point) const {
    constexpr float round = 0.8f;
    return round - Length(Max(glm::abs(Own(point)) - half + round, Vec2(0)));
  }

  Vec2 at, half, along;
  Color color, furrows;
};

// For paved ground: the tone of the stone at this point, and the distance to the next joint.
std::pair<float, float> StoneAt(Vec2 point) {
  float nearest = 9, second = 9, tone = 0;
  for (int32_t i = 0; i < 9; ++i) {
    const Vec2 square = glm::floor(point) + Vec2(i % 3 - 1, i / 3 - 1);
    const float away = Distance(point, square + 0.2f + Vec2(Chance(square, 1), Chance(square, 2)) * 0.6f);
    second = std::min(second, std::max(away, nearest));
    if (away < nearest) std::tie(nearest, tone) = std::pair(away, Chance(square, 3));
  }
  return {tone, second - nearest};
}

}  // namespace

class LandPainter {
 public:
  explicit LandPainter(const Land& land) : _land(land), _terrain(land._terrain) {
    for (const Json::Value numbers : land._description["patches"].Elements()) {
      Patch& patch = _patches.emplace_back(numbers);
      patch.color = land.ColorOf(numbers[5]);
      patch.furrows = land.ColorOf(numbers[numbers.Size() - 1]);
    }
  }

  Color At(Vec2 point) const {
    const Color dry = WithRoad(WithPatches(Meadow(point), point), point);
    const float wet = _terrain.water.At(point);
    return wet < -0.1f ? Lerp(dry, _moss, Clamp01(1 + wet / 1.5f) * 0.6f)
                       : Lerp(dry, Water(point, wet), Within(wet - 0.1f));
  }

 private:
  Color Meadow(Vec2 point) const {
    const float height = static_cast<float>(std::max(_terrain.StepAt(point), 0));
    const float lush = Noise(point * 0.12f) * 0.55f + Noise(point * 0.45f) * 0.2f + height * 0.22f;
    const Color grass = lush > 0 ? Lerp(_grass, _sunny, lush * 1.2f) : Lerp(_grass, _moss, -lush * 1.3f);
    return Shaded(grass, 0.975f + StoneAt(point * 0.3f).first * 0.05f);
  }

  Color WithPatches(Color color, Vec2 point) const {
    for (const Patch& patch : _patches) {
      const float inside = patch.Inside(point + Noise(point * 0.6f) * 0.2f);
      if (inside < -0.2f || _terrain.FromEdges(point) < 0.5f) continue;
      const float furrow = std::sin(patch.Own(point).x * 6.2f) * 1.5f + 0.5f;
      color = Lerp(color, Lerp(patch.color, patch.furrows, inside < 0.25f ? 1 : furrow), Within(inside));
    }
    return color;
  }

  // The road is wider around the nodes.
  Color WithRoad(Color color, Vec2 point) const {
    const float inside = std::max(1.35f - _terrain.FromRoads(point), 1.5f - _terrain.FromNodes(point)) +
                         Noise(point * 0.7f) * 0.22f;
    if (inside < -0.9f) return color;
    color = Lerp(color, _road, Clamp01(1 + inside / 0.9f) * 0.3f);
    const auto [tone, joint] = StoneAt(point * 0.95f);
    const Color paved = Lerp(Shaded(_road, 0.8f), Shaded(_road, 0.94f + tone * 0.14f), joint * 7);
    return Lerp(color, paved, Within(inside));
  }

  Color Water(Vec2 point, float depth) const {
    const Color body =
        Lerp(Lerp(_water, _foam, 0.3f), Shaded(_water, 0.8f), depth / 3 + Noise(point * 0.3f) * 0.2f);
    return Lerp(body, _foam, Within(0.55f + Noise(point * 1.1f) * 0.22f - depth) * 0.8f);
  }

  const Land& _land;
  const Terrain& _terrain;
  const Color _grass = _land.Named("grass"), _sunny = _land.Named("sunny"), _moss = _land.Named("moss");
  const Color _road = _land.Named("road"), _water = _land.Named("water"), _foam = _land.Named("foam");
  std::vector<Patch> _patches;
};

bool Land::IsOnPatch(Vec2 point) const {
  for (const Json::Value numbers : _description["patches"].Elements()) {
    if (Patch(numbers).Inside(point) > -0.4f) return true;
  }
  return false;
}

Image Land::Paint(const DepthMap& sun) const {
  // The ground is darker next to things that stand on it.
  const DepthMap sky({&_ground, &_things}, {0, -1, 0});
  const Field hemmedIn(_terrain.area, [&](Vec2 point) {
    constexpr int32_t looks = 16;
    float sum = 0;
    for (int32_t i = 0; i < looks; ++i) {
      const Vec2 near = point + Vec2(std::cos(i * 2.4f), std::sin(i * 2.4f)) * (0.2f + 1.3f * i / looks);
      sum += Clamp01(sky.Behind({near.x, HeightAt(point) + 0.15f, near.y}) / 1.5f) / looks;
    }
    return sum;
  });

  const LandPainter painter(*this);
  const Rect& area = _terrain.area;
  Image paint(RoundToInt(area.w * pixelsPerUnit), RoundToInt(area.h * pixelsPerUnit), Named("moss"));
  for (int32_t y = 0; y < paint.height; ++y) {
    for (int32_t x = 0; x < paint.width; ++x) {
      const Vec2 point = Vec2(area.x, area.y) + (Vec2(x, y) + 0.5f) / pixelsPerUnit;
      if (_terrain.island.At(point) < -1) continue;
      Color color = Shaded(painter.At(point), 1 - hemmedIn.At(point) * 0.3f);
      color.a = sun.Reached({point.x, HeightAt(point), point.y}, 0.13f);
      paint.Set(x, y, color);
    }
  }
  return paint;
}
