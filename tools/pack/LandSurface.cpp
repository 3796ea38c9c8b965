#include "tools/pack/LandSurface.h"

namespace {

constexpr float pixelsPerUnit = 7;
constexpr float nothing = 1e9f;

using Corner = LandSurface::Corner;

Vec3 NormalOf(Vec3 a, Vec3 b, Vec3 c) {
  return Normalize(Cross(b - a, c - a));
}

// The player looks down on a land from its front, and from a little to either side.
bool MayBeSeen(Vec3 normal) {
  return Dot(normal, Normalize(Vec3(0, 0.6f, -0.8f))) > -0.55f;
}

float Side(Vec2 a, Vec2 b, Vec2 point) {
  return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
}

}  // namespace

Vec3 LandSun() {
  return FromEuler({38, 58, 0}) * Vec3(0, 0, 1);
}

// --- a surface

void LandSurface::Add(const Corner& a, const Corner& b, const Corner& c) {
  const Vec3 flat = NormalOf(a.position, b.position, c.position);
  if (flat == Vec3(0)) return;
  for (Corner corner : {a, b, c}) {
    corner.facet.normal = flat;
    _corners.push_back(corner);
  }
}

void LandSurface::Add(const Mesh& prop, const Mat4& place) {
  const std::vector<uint32_t>& indices = prop.Triangles();
  const auto turned = [&](Vec3 normal) { return Normalize(Vec3(place * Vec4(normal, 0))) * Length(normal); };
  for (size_t i = 0; i < indices.size(); ++i) {
    const uint32_t vertex = indices[i];
    const Color32 color = prop.Colors().at(vertex);
    const Facet& facet = prop.Facets().at(indices[i - i % 3 + 2]);
    _corners.push_back({Vec3(place * Vec4(prop.Positions()[vertex], 1)),
                        {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, 1},
                        turned(prop.Normals().at(vertex)),
                        prop.Uvs2().at(vertex).x,
                        {turned(facet.normal), facet.stroke}});
  }
}

std::unique_ptr<Mesh> LandSurface::Finish(const std::function<float(const Corner&)>& sunlit) const {
  constexpr float tile = 12;
  std::vector<std::pair<std::pair<int32_t, int32_t>, size_t>> order;
  for (size_t i = 0; i < _corners.size(); i += 3) {
    const Vec3 at = _corners[i].position;
    if (MayBeSeen(NormalOf(at, _corners[i + 1].position, _corners[i + 2].position)))
      order.push_back({{FloorToInt(at.x / tile), FloorToInt(at.z / tile)}, i});
  }
  std::ranges::sort(order);

  std::vector<Vec3> positions, normals;
  std::vector<Color32> colors;
  std::vector<Vec2> lights;
  std::vector<uint32_t> triangles;
  std::vector<Facet> facets;
  std::map<std::tuple<float, float, float, float, float, float, uint32_t>, uint32_t> known;
  for (const auto& [where, first] : order) {
    facets.push_back(_corners[first].facet);
    for (const Corner& corner : std::span(_corners).subspan(first, 3)) {
      const float reached = static_cast<float>(RoundToInt(sunlit(corner) * 32)) / 32;
      const Color32 color = Color{corner.color.r, corner.color.g, corner.color.b, reached};
      const Vec3 at = corner.position, normal = corner.normal;
      const auto [found, isNew] =
          known.try_emplace({at.x, at.y, at.z, normal.x, normal.y, normal.z, std::bit_cast<uint32_t>(color)},
                            static_cast<uint32_t>(positions.size()));
      triangles.push_back(found->second);
      if (!isNew) continue;
      positions.push_back(at);
      normals.push_back(normal);
      colors.push_back(color);
      lights.emplace_back(corner.glow, 0);
    }
  }
  auto mesh = std::make_unique<Mesh>();
  mesh->SetPositions(std::move(positions));
  mesh->SetNormals(std::move(normals));
  mesh->SetColors(std::move(colors));
  mesh->SetUvs2(std::move(lights));
  mesh->SetTriangles(std::move(triangles));
  mesh->ShareFacets(facets);
  return mesh;
}

// --- rays

DepthMap::DepthMap(const std::vector<const LandSurface*>& surfaces, Vec3 rays)
    : _toRays(glm::mat3_cast(Inverse(LookRotation(rays, {0, 0, 1})))) {
  Bounds all;
  for (const LandSurface* surface : surfaces) {
    for (const Corner& corner : surface->Corners()) all.Grow(_toRays * corner.position);
  }
  _low = all.low;
  _width = FloorToInt(all.Size().x * pixelsPerUnit) + 1;
  _height = FloorToInt(all.Size().y * pixelsPerUnit) + 1;
  _depths.assign(static_cast<size_t>(_width) * _height, nothing);
  for (const LandSurface* surface : surfaces) {
    const std::vector<Corner>& corners = surface->Corners();
    for (size_t i = 0; i < corners.size(); i += 3)
      Draw(Seen(corners[i].position), Seen(corners[i + 1].position), Seen(corners[i + 2].position));
  }
}

Vec3 DepthMap::Seen(Vec3 point) const {
  return (_toRays * point - _low) * Vec3(pixelsPerUnit, pixelsPerUnit, 1);
}

void DepthMap::Draw(Vec3 a, Vec3 b, Vec3 c) {
  const float whole = Side(a, b, c);
  if (std::abs(whole) < 1e-6f) return;
  const Vec3 low = Min(a, Min(b, c)), high = Max(a, Max(b, c));
  for (int32_t y = std::max(FloorToInt(low.y), 0); y <= std::min(FloorToInt(high.y), _height - 1); ++y) {
    for (int32_t x = std::max(FloorToInt(low.x), 0); x <= std::min(FloorToInt(high.x), _width - 1); ++x) {
      const Vec2 pixel = Vec2(x, y) + 0.5f;
      const Vec3 shares = Vec3(Side(b, c, pixel), Side(c, a, pixel), Side(a, b, pixel)) / whole;
      if (shares.x < 0 || shares.y < 0 || shares.z < 0) continue;
      float& depth = _depths[y * _width + x];
      depth = std::min(depth, Dot(shares, Vec3(a.z, b.z, c.z)));
    }
  }
}

float DepthMap::DepthAt(Vec2 pixel) const {
  const int32_t x = FloorToInt(pixel.x), y = FloorToInt(pixel.y);
  return x < 0 || y < 0 || x >= _width || y >= _height ? nothing : _depths[y * _width + x];
}

float DepthMap::Behind(Vec3 point) const {
  const Vec3 seen = Seen(point);
  return std::max(seen.z - DepthAt(seen), 0.0f);
}

// With more softness, this compares points that are further apart, so it must allow for more of a slope.
float DepthMap::Reached(Vec3 point, float softness) const {
  const Vec3 seen = Seen(point);
  const float depth = seen.z - 0.2f - softness * 1.5f;
  int32_t reached = 0;
  for (int32_t y = -1; y <= 1; ++y) {
    for (int32_t x = -1; x <= 1; ++x)
      reached += DepthAt(Vec2(seen) + Vec2(x + y * 0.3f, y - x * 0.3f) * softness * pixelsPerUnit) >= depth;
  }
  return static_cast<float>(reached) / 9;
}
