#include "tools/pack/Land.h"

#include "tools/pack/Sculpture.h"

namespace {

constexpr float cell = 1.5f;

Vec3 At(Vec2 point, float height) {
  return {point.x, height, point.y};
}

Mat4 Standing(Vec3 at, float turn, float scale) {
  return Trs(at, FromEuler({0, turn, 0}), Vec3(scale));
}

// Visits a random point in each square of a grid.
void ForEachSquare(const Rect& area, float size, uint32_t salt, const std::function<void(Vec2)>& visit) {
  for (float z = area.y; z < area.y + area.h; z += size) {
    for (float x = area.x; x < area.x + area.w; x += size)
      visit(Vec2(x, z) + Vec2(Chance({x, z}, salt), Chance({x, z}, salt + 1)) * size);
  }
}

// The distance from an edge to where another edge is as near. Walls that go further would cross each other.
float ToMiddle(const Field& field, Vec2 edge, Vec2 way) {
  constexpr float step = 0.5f, most = 8;
  float far = 0;
  while (far < most && field.At(edge + way * (far + step)) > field.At(edge + way * far) + 0.1f * step)
    far += step;
  return far;
}

std::unique_ptr<Mesh> Carved(const Sculpture& clay) {
  return clay.Finish({"Land"}, {Vec3(0)});
}

}  // namespace

Land::Land(Json::Value description, const Json::Value& map, FindProp findProp)
    : _description(std::move(description)), _terrain(_description, map), _findProp(std::move(findProp)) {
  Shape();
  HangRocks();
  BuildBridges();
  for (const Json::Value place : _description["places"].Elements()) Place(place);
  uint32_t salt = 0;
  for (const Json::Value rule : _description["scatter"].Elements()) Scatter(rule, salt += 10);
  AddClouds();
}

Color Land::ColorOf(const Json::Value& name) const {
  const Json::Value own = _description["colors"][name.View()];
  const std::optional<Color> color = Color::Parse(own.IsNull() ? name.View() : own.View());
  if (!color) throw std::runtime_error("there is no color \"" + name.Text() + "\"");
  return *color;
}

Land::Parts Land::Finish() const {
  const DepthMap sun({&_ground, &_things}, LandSun());
  const auto painted = [](const LandSurface::Corner&) { return 1.0f; };
  const auto shadowed = [&](const LandSurface::Corner& corner) {
    return sun.Reached(corner.position + Normalize(corner.normal + corner.facet.normal) * 0.25f, 0.25f);
  };
  LandSurface things = _things;
  const std::vector<LandSurface::Corner>& clouds = _clouds.Corners();
  for (size_t i = 0; i < clouds.size(); i += 3) things.Add(clouds[i], clouds[i + 1], clouds[i + 2]);
  return {_ground.Finish(painted), _water.Finish(painted), things.Finish(shadowed), Paint(sun)};
}

// --- its shape

void Land::Shape() {
  const Color grass = Named("grass"), moss = Named("moss"), earth = Named("earth"), rock = Named("rock");
  const Color deep = Named("deep"), foam = Named("foam"), water = Named("water"), wall = Named("wall");
  const auto level = [this](const Field& field, LandSurface* top, LandSurface& sides, float height,
                            const Wall& bands) {
    Trace(field, top, height, [&](Vec2 from, Vec2 to) { AddWall(sides, field, height, bands, from, to); });
  };
  level(_terrain.island, nullptr, _things, Terrain::WaterHeight - 0.1f,
        {{0, -0.1f, earth},
         {1.1f, -0.2f, rock, 0.3f},
         {3.4f, -0.9f, rock, 0.55f},
         {6.5f, -2.4f, deep, 0.7f},
         {9.5f, -5, deep, 0.5f}});
  level(_terrain.steps.front(), &_ground, _things, Terrain::GroundHeight,
        {{0, 0, grass},
         {0.2f, 0.3f, moss},
         {0.5f, 0.2f, moss, 0.1f},
         {0.55f, 0.05f, earth},
         {1, -0.2f, earth}});
  for (size_t step = 1; step < _terrain.steps.size(); ++step) {
    level(_terrain.steps[step], &_ground, _things, Terrain::GroundHeight + Terrain::StepHeight * step,
          {{0, 0, grass},
           {0.16f, 0.26f, moss},
           {0.4f, 0.16f, moss, 0.08f},
           {0.44f, 0.04f, wall},
           {1.1f, 0.22f, wall, 0.14f},
           {Terrain::StepHeight + 0.1f, 0.3f, Lerp(wall, deep, 0.35f), 0.1f}});
  }

  // Where water reaches the island's edge, there is a waterfall.
  const Field wet(_terrain.area, [this](Vec2 point) {
    return std::min(_terrain.island.At(point) + 0.2f, _terrain.water.At(point) + 0.6f);
  });
  const Wall fall = {{0, 0, water},
                     {0.3f, 0.5f, foam},
                     {2, 1.1f, Lerp(water, foam, 0.4f)},
                     {7, 1.6f, foam},
                     {16, 1.8f, foam}};
  Trace(wet, &_water, Terrain::WaterHeight, [&](Vec2 from, Vec2 to) {
    if (_terrain.island.At((from + to) / 2.0f) < 0.1f)
      AddWall(_water, _terrain.island, Terrain::WaterHeight, fall, from, to);
  });
}

// Covers the inside of a field, and follows its edge with the inside on the right.
void Land::Trace(const Field& field, LandSurface* top, float height, const Edge& edge) const {
  const Rect& area = _terrain.area;
  const auto traceTriangle = [&](const std::array<Vec2, 3>& corners) {
    std::vector<Vec2> inside;
    std::optional<Vec2> leaves, enters;
    for (size_t i = 0; i < 3; ++i) {
      const Vec2 a = corners[i], b = corners[(i + 1) % 3];
      const bool isInside = field.At(a) > 0;
      if (isInside) inside.push_back(a);
      if (isInside == (field.At(b) > 0)) continue;
      const Vec2 in = isInside ? a : b, out = isInside ? b : a;
      inside.push_back(LerpUnclamped(in, out, field.At(in) / (field.At(in) - field.At(out))));
      (isInside ? leaves : enters) = inside.back();
    }
    for (size_t i = 2; top && i < inside.size(); ++i)
      top->Add({At(inside[0], height)}, {At(inside[i - 1], height)}, {At(inside[i], height)});
    if (leaves) edge(*leaves, *enters);
  };
  const auto corner = [&](int32_t column, int32_t row) {
    return Vec2(area.x, area.y) + Vec2(static_cast<float>(column) + (row % 2 ? 0.5f : 0), row) * cell;
  };
  for (int32_t row = 0; row < area.h / cell; ++row) {
    for (int32_t column = 0; column < area.w / cell; ++column) {
      const int32_t odd = row % 2;
      traceTriangle({corner(column, row), corner(column + odd, row + 1), corner(column + 1, row)});
      traceTriangle({corner(column, row + 1), corner(column + 1, row + 1), corner(column + 1 - odd, row)});
    }
  }
}

void Land::AddWall(LandSurface& surface, const Field& field, float height, const Wall& wall, Vec2 from,
                   Vec2 to) {
  const auto cornerOf = [&](Vec2 point, const Band& band) {
    const Vec2 spot = point * 0.6f + band.down * 7, way = field.Downhill(point);
    const float out = band.out + Noise(spot) * band.rough * 1.5f;
    const Vec2 place = point + way * std::max(out, -ToMiddle(field, point, -way));
    return LandSurface::Corner{At(place, height - band.down + Noise(spot + 31.0f) * band.rough), band.color};
  };
  for (size_t i = 1; i < wall.size(); ++i) {
    surface.Add(cornerOf(from, wall[i - 1]), cornerOf(from, wall[i]), cornerOf(to, wall[i]));
    surface.Add(cornerOf(from, wall[i - 1]), cornerOf(to, wall[i]), cornerOf(to, wall[i - 1]));
  }
}

void Land::HangRocks() {
  Sculpture clay;
  clay.softness = 0.05f;
  clay.shade = 0;
  const ::Paint earth{Named("earth")}, rock{Named("rock")}, deep{Named("deep")};
  ForEachSquare(_terrain.area, 3, 1, [&](Vec2 point) {
    const float inside = _terrain.island.At(point);
    if (inside < 0.4f || inside > 3.4f || _terrain.water.At(point) > -2.5f) return;
    const float wide = inside + 0.15f, length = 4 + wide * (1.4f + 2 * Chance(point));
    const auto ring = [&](float down, float half, const ::Paint& paint) {
      return Sculpture::Ring{At(point, Terrain::WaterHeight - down), Vec2(half), paint};
    };
    clay.manner.rough = 0.25f;
    clay.Loft({ring(length, 0.05f, deep), ring(length * 0.6f, wide * 0.62f, deep),
               ring(length * 0.25f, wide * 1.05f, rock), ring(0.1f, wide, earth)},
              7);
  });
  _things.Add(*Carved(clay), Mat4(1));
}

// Lays planks wherever a road has no ground below it, or is about to lose it.
void Land::BuildBridges() {
  constexpr float plank = 0.62f, reach = 0.9f;
  const Mesh &planks = _findProp("land_plank"), &posts = _findProp("land_posts");
  for (const Terrain::Road& road : _terrain.roads) {
    const Vec2 way = Normalize(road.to - road.from);
    const float turn = Degrees(std::atan2(way.x, way.y));
    const auto isOver = [&](Vec2 point) { return _terrain.steps.front().At(point) < reach; };
    for (int32_t i = 0, laid = 0; i < Distance(road.from, road.to) / plank; ++i) {
      const Vec2 point = road.from + way * (plank * i);
      if (!isOver(point)) continue;
      const Vec3 at = At(point, Terrain::GroundHeight);
      _things.Add(planks, Standing(at, turn + Chance(point) * 5 - 2.5f, 1));
      const bool isEnd = !isOver(point + way * plank) || !isOver(point - way * plank);
      if (isEnd || laid % 4 == 0) _things.Add(posts, Standing(at, turn, 1));
      ++laid;
    }
  }
}

// --- the things on it

// [prop, x, z, turn, scale, height above the ground]
void Land::Place(const Json::Value& place) {
  const Mesh& prop = _findProp(place[0].Text());
  const Vec2 point(place[1].AsFloat(), place[2].AsFloat());
  const float scale = place.Size() > 4 ? place[4].AsFloat() : 1;
  _things.Add(prop, Standing(At(point, HeightAt(point) + place[5].AsFloat()), place[3].AsFloat(), scale));
  const Vec3 size = prop.LocalBounds().Size() * scale;
  if (_terrain.Clearance(point, size.y) < 1.5f)
    throw std::runtime_error("\"" + place[0].Text() + "\" hides a road or a node");
  _taken.push_back({point, (size.x + size.z) / 4});
  _taken.push_back({point - Vec2(0, size.z * 0.6f), (size.x + size.z) / 5});  // keeps the view of it free
}

void Land::Scatter(const Json::Value& rule, uint32_t salt) {
  const float every = rule["every"].AsFloat();
  if (every < 0.5f) throw std::runtime_error("what is scattered needs \"every\", of 0.5 or more");
  const Json::Value props = rule["props"];
  ForEachSquare(_terrain.area, every, salt, [&](Vec2 point) {
    // Things that cover only a part of the land stand in groups.
    const float thicket = Noise(point * 0.09f + static_cast<float>(salt)) * 0.5f + 0.5f;
    if (rule.Has("cover") && thicket * 0.85f + Chance(point, 2) * 0.15f > rule["cover"].AsFloat()) return;
    const Mesh& prop = _findProp(props[FloorToInt(Chance(point, 3) * 0.999f * props.Size())].Text());
    const float scale = Lerp(rule["scale"][0].AsFloat(), rule["scale"][1].AsFloat(), Chance(point, 4));
    const Vec3 size = prop.LocalBounds().Size() * scale;
    const float radius = std::max(size.x, size.z) * 0.3f;
    if (!Suits(rule, point, radius, size.y)) return;
    _things.Add(prop, Standing(At(point, HeightAt(point)), Chance(point, 5) * 360, scale));
    _taken.push_back({point, radius});
  });
}

bool Land::Suits(const Json::Value& rule, Vec2 point, float radius, float height) const {
  const std::string_view where = rule["where"].View();
  const float water = _terrain.water.At(point);
  const int32_t step = _terrain.StepAt(point);
  const auto touches = [&](const Spot& spot) { return Distance(spot.at, point) < spot.radius + radius; };
  if (std::ranges::any_of(_taken, touches) || IsOnPatch(point)) return false;
  if (where == "road") {
    const float away = _terrain.FromRoads(point);
    return step == 0 && away > 1.8f && away < 2.6f && _terrain.FromNodes(point) > 2 &&
           _terrain.FromEdges(point) > 0.6f;
  }
  if (_terrain.Clearance(point, height * 0.8f) < 1.5f + radius) return false;
  if (where == "water") return water > radius + 0.3f && _terrain.island.At(point) > 2;
  if (step < 0 || _terrain.FromEdges(point) < radius * 0.6f + 0.2f) return false;
  if (where == "shore") return water > -2;
  return where != "hills" || step > 0;
}

// Clouds around the island, deep below its edge.
void Land::AddClouds() {
  const Mesh& cloud = _findProp("land_cloud");
  const Rect& area = _terrain.area;
  ForEachSquare({area.x - 20, area.y - 8, area.w + 40, area.h + 30}, 15, 7, [&](Vec2 point) {
    if (_terrain.island.At(point - Vec2(0, 14)) > 2 || Chance(point) < 0.25f) return;
    const float height = -13 - Chance(point, 1) * 8,
                turn = Chance(point, 2) * 50 - 25 + (Chance(point, 3) < 0.5f ? 180 : 0);
    _clouds.Add(cloud, Standing(At(point, height), turn, 2 + Chance(point, 4) * 1.8f));
  });
}
