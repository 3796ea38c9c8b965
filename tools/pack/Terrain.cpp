#include "tools/pack/Terrain.h"

namespace {

constexpr float fieldCell = 0.5f;
constexpr float nodeRadius = 2.6f;
constexpr float hidesPerHeight = 1.3f;  // units of ground that one unit of height hides from the player

// Everything within a radius of a line through some points, or of a single point.
struct Stroke {
  float radius;
  std::vector<Vec2> points;
};
using Strokes = std::vector<Stroke>;

float FromLine(Vec2 point, Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const float along = way == Vec2(0) ? 0 : Clamp01(Dot(point - from, way) / Dot(way, way));
  return Distance(point, from + way * along);
}

// Strokes that are near each other run together; `melt` says how far.
float Inside(const Strokes& strokes, Vec2 point, float melt) {
  float inside = -100;
  for (const Stroke& stroke : strokes) {
    float away = Distance(point, stroke.points.front());
    for (size_t i = 1; i < stroke.points.size(); ++i)
      away = std::min(away, FromLine(point, stroke.points[i - 1], stroke.points[i]));
    const float own = stroke.radius - away, shared = std::max(melt - std::abs(own - inside), 0.0f);
    inside = std::max(inside, own) + (melt > 0 ? shared * shared / (4 * melt) : 0);
  }
  return inside;
}

Strokes ReadStrokes(const Json::Value& list) {
  Strokes strokes;
  for (const Json::Value numbers : list.Elements()) {
    if (numbers.Size() < 3 || numbers.Size() % 2 == 0)
      throw std::runtime_error("a stroke is a radius, and then x and z of each point");
    Stroke& stroke = strokes.emplace_back(Stroke{numbers[0].AsFloat(), {}});
    for (int32_t i = 1; i < numbers.Size(); i += 2)
      stroke.points.emplace_back(numbers[i].AsFloat(), numbers[i + 1].AsFloat());
  }
  return strokes;
}

Rect AreaOf(const Strokes& strokes, float margin) {
  Vec2 low(1e9f), high(-1e9f);
  for (const Stroke& stroke : strokes) {
    for (const Vec2& point : stroke.points) {
      low = Min(low, point - stroke.radius - margin);
      high = Max(high, point + stroke.radius + margin);
    }
  }
  return {std::floor(low.x), std::floor(low.y), std::ceil(high.x - low.x), std::ceil(high.y - low.y)};
}

float Ragged(Vec2 point) {
  return Noise(point * 0.11f) * 1.7f + Noise(point * 0.33f + 9.0f) * 0.6f;
}

}  // namespace

float Chance(Vec2 point, uint32_t salt) {
  uint32_t bits = salt * 0x9E3779B9u;
  for (int axis = 0; axis < 2; ++axis) {
    bits = (bits + RoundToInt(point[axis] * 64)) * 2654435761u;
    bits = (bits ^ bits >> 15) * 2246822519u;
  }
  return static_cast<float>((bits ^ bits >> 13) & 0xFFFF) / 0xFFFF;
}

float Noise(Vec2 point) {
  const Vec2 cell = glm::floor(point), part = point - cell, soft = part * part * (3.0f - 2.0f * part);
  const auto row = [&](float up) {
    return Lerp(Chance(cell + Vec2(0, up)), Chance(cell + Vec2(1, up)), soft.x);
  };
  return Lerp(row(0), row(1), soft.y) * 2 - 1;
}

// --- fields

Field::Field(const Rect& area, const std::function<float(Vec2)>& value)
    : _area(area), _columns(RoundToInt(area.w / fieldCell) + 1), _rows(RoundToInt(area.h / fieldCell) + 1) {
  for (int32_t row = 0; row < _rows; ++row) {
    for (int32_t column = 0; column < _columns; ++column)
      _values.push_back(value(Vec2(area.x, area.y) + Vec2(column, row) * fieldCell));
  }
}

float Field::At(Vec2 point) const {
  const Vec2 place =
      glm::clamp((point - Vec2(_area.x, _area.y)) / fieldCell, Vec2(0), Vec2(_columns, _rows) - 1.001f);
  const Vec2 part = place - glm::floor(place);
  const float* first = &_values[FloorToInt(place.y) * _columns + FloorToInt(place.x)];
  return Lerp(Lerp(first[0], first[1], part.x), Lerp(first[_columns], first[_columns + 1], part.x), part.y);
}

Vec2 Field::Downhill(Vec2 point) const {
  const Vec2 across(1, 0), along(0, 1);
  return Normalize(Vec2(At(point - across) - At(point + across), At(point - along) - At(point + along)));
}

// --- the terrain

Terrain::Terrain(const Json::Value& description, const Json::Value& map) {
  ReadMap(map);

  // The land extends further behind a road than in front of it, where players see its cliffs.
  Strokes ways, land = ReadStrokes(description["land"]);
  const float front = description["front"].AsFloat(), back = description["back"].AsFloat();
  const Vec2 behind(0, (back - front) / 2);
  for (const Road& way : roads) {
    ways.push_back({0, {way.from, way.to}});
    land.push_back({(back + front) / 2, {way.from + behind, way.to + behind}});
  }
  for (const Vec2& node : nodes) land.push_back({front, {node}});
  area = AreaOf(land, 6);

  const Strokes gaps = ReadStrokes(description["gaps"]), waters = ReadStrokes(description["water"]);
  const auto beneathNodes = [this](Vec2 point) { return 2.4f - FromNodes(point); };
  road = Field(area, [&](Vec2 point) { return Inside(ways, point, 0); });
  island = Field(area, [&](Vec2 point) {
    const float solid = std::min(Inside(land, point, 1.5f), -Inside(gaps, point, 2));
    return std::max(solid + Ragged(point), beneathNodes(point));
  });
  water = Field(area, [&](Vec2 point) {
    return std::min(Inside(waters, point, 3) + Ragged(point + 40.0f) * 0.35f, -beneathNodes(point));
  });
  steps.emplace_back(area, [&](Vec2 point) { return std::min(island.At(point), -water.At(point)); });
  RaiseTerraces(description);
}

void Terrain::ReadMap(const Json::Value& map) {
  const auto placeOf = [&](std::string_view id) {
    const Json::Value position = map["Nodes"][id]["Position"];
    return Vec2(position[0].AsFloat(), position[1].AsFloat());
  };
  for (const auto& [id, node] : map["Nodes"].Members()) {
    nodes.push_back(placeOf(id));
    const Json::Value before = map["Dependencies"][id]["Dependencies"];
    for (const Json::Value other : before.Elements()) roads.push_back({placeOf(other.View()), placeOf(id)});
  }
  if (nodes.empty()) throw std::runtime_error("its map has no nodes");
}

// If a land has no hills of its own, there is one behind every other node.
void Terrain::RaiseTerraces(const Json::Value& description) {
  Strokes hills = ReadStrokes(description["hills"]);
  for (size_t i = 0; i < nodes.size() && !description.Has("hills"); i += 2)
    hills.push_back({10, {nodes[i] + Vec2(0, 17)}});
  constexpr float tread = 3.6f;
  for (int32_t step = 1; step <= description["terraces"].AsInt(); ++step) {
    const auto count = static_cast<float>(step);
    Field terrace(area, [&](Vec2 point) {
      const float hill = Inside(hills, point, 4) - (count - 1) * tread + Ragged(point + count * 17) * 0.7f;
      return std::min({hill, steps.back().At(point) - 1.1f, Clearance(point, count * StepHeight) - 3.2f});
    });
    steps.push_back(std::move(terrace));
  }
}

int32_t Terrain::StepAt(Vec2 point) const {
  int32_t step = -1;
  while (step + 1 < std::ssize(steps) && steps[step + 1].At(point) > 0) ++step;
  return step;
}

float Terrain::HeightAt(Vec2 point) const {
  const int32_t step = StepAt(point);
  if (step < 0) return water.At(point) > 0 ? WaterHeight : GroundHeight;
  return GroundHeight + static_cast<float>(step) * StepHeight;
}

float Terrain::FromNodes(Vec2 point) const {
  float away = 1e9f;
  for (const Vec2& node : nodes) away = std::min(away, Distance(point, node) - nodeRadius);
  return away;
}

float Terrain::FromEdges(Vec2 point) const {
  float away = 1e9f;
  for (const Field& step : steps) away = std::min(away, std::abs(step.At(point)));
  return away;
}

float Terrain::Clearance(Vec2 point, float height) const {
  float clear = 1e9f;
  for (const float part : {0.0f, 0.5f, 1.0f}) {
    const Vec2 hidden = point + Vec2(0, height * hidesPerHeight * part);
    clear = std::min({clear, FromRoads(hidden), FromNodes(hidden)});
  }
  return clear;
}
