#include "tools/pack/Sculpture.h"

namespace {

constexpr float full = 6.2831853f;
constexpr float touching = 0.0003f;  // closer than this, one shape stands on another

float Rounded(float value, float square) {
  const float power = 1 / (1 + square * 2.5f);
  return std::copysign(std::pow(std::abs(value), power), value);
}

// A random offset from -1 to 1 in each direction, always the same for one point.
Vec3 Stray(Vec3 point) {
  uint32_t chance = 0;
  for (int axis = 0; axis < 3; ++axis) chance = (chance + RoundToInt(point[axis] * 512)) * 2654435761u;
  Vec3 stray;
  for (int axis = 0; axis < 3; ++axis) {
    chance = (chance ^ chance >> 15) * 2246822519u;
    stray[axis] = static_cast<float>(chance >> 24) / 127.5f - 1;
  }
  return stray;
}

// Zero for a triangle without an area.
Vec3 FacingOf(Vec3 a, Vec3 b, Vec3 c) {
  return Normalize(Cross(b - a, c - a) * 1000.0f);
}

float AreaOf(const std::vector<Vec2>& outline) {
  float area = 0;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
    area += a.x * b.y - a.y * b.x;
  }
  return area / 2;
}

}  // namespace

Quat Along(Vec3 direction) {
  direction = Normalize(direction);
  const float cosine = direction.y;
  if (cosine < -0.9999f) return FromEuler({180, 0, 0});
  const Vec3 axis = glm::cross(Vec3(0, 1, 0), direction);
  return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

Paint Paint::Darker(float by) const {
  Paint darker = *this;
  // Shade turns towards blue, never towards black.
  darker.color.r *= by * 0.96f;
  darker.color.g *= by * 0.98f;
  darker.color.b *= by + (1 - by) * 0.25f;
  return darker;
}

Paint Paint::Mixed(const Paint& other, float t) const {
  return {Lerp(color, other.color, t), Lerp(glow, other.glow, t), Lerp(metal, other.metal, t)};
}

void Sculpture::Loft(const std::vector<Ring>& rings, int32_t sides, const Holding& holding, float corner) {
  Shape shape;
  shape.isOpen = manner.isOpen;
  for (const Ring& ring : rings) {
    for (int32_t side = 0; side < sides; ++side) {
      const float angle = (static_cast<float>(side) + corner) / static_cast<float>(sides) * full;
      const Vec3 point(Rounded(std::cos(angle), ring.square) * ring.half.x, 0,
                       Rounded(std::sin(angle), ring.square) * ring.half.y);
      const Vec3 position = ring.center + ring.turn * point;
      shape.corners.push_back({position, ring.paint, holding ? holding(position) : ring.hold});
    }
  }
  const auto count = static_cast<int32_t>(rings.size());
  for (int32_t ring = 0; ring + 1 < count; ++ring) {
    for (int32_t side = 0; side < sides; ++side) {
      const int32_t next = (side + 1) % sides;
      if (manner.stripes && side % 2 == 1) shape.striped.push_back(shape.faces.size());
      shape.faces.push_back(
          {ring * sides + side, (ring + 1) * sides + side, (ring + 1) * sides + next, ring * sides + next});
    }
  }
  for (const bool top : {false, true}) {
    const Ring& ring = top ? rings.back() : rings.front();
    if (manner.isOpen || ring.half.x + ring.half.y < 0.0001f) continue;
    const auto middle = static_cast<int32_t>(shape.corners.size());
    const int32_t first = top ? (count - 1) * sides : 0;
    shape.corners.push_back({ring.center, ring.paint, holding ? holding(ring.center) : ring.hold});
    for (int32_t side = 0; side < sides; ++side) {
      const int32_t a = first + side, b = first + (side + 1) % sides;
      shape.faces.push_back(top ? std::array{middle, b, a, -1} : std::array{middle, a, b, -1});
    }
  }
  Add(shape);
}

void Sculpture::Ball(Vec3 center, Vec3 half, const Paint& paint, Hold hold, int32_t sides, Quat turn) {
  std::vector<Ring> rings;
  const int32_t steps = std::max(5, sides / 2);
  for (int32_t step = 0; step <= steps; ++step) {
    const float angle = (static_cast<float>(step) / static_cast<float>(steps) - 0.5f) * full / 2;
    const float wide = std::max(std::cos(angle), 0.0f);
    rings.push_back({center + turn * Vec3(0, std::sin(angle) * half.y, 0), Vec2(half.x, half.z) * wide, paint,
                     hold, 0, turn});
  }
  Loft(rings, sides);
}

void Sculpture::Block(Vec3 center, Vec3 half, const Paint& paint, Hold hold, Quat turn, float top) {
  const float cut = std::min({half.x, half.y, half.z}) * 0.35f;
  std::vector<Ring> rings;
  const auto ring = [&](float y, float inset, float scale) {
    rings.push_back({center + turn * Vec3(0, y, 0), (Vec2(half.x, half.z) - inset) * scale * 1.12f, paint,
                     hold, 0.85f, turn});
  };
  ring(-half.y, cut, 1);
  ring(-half.y + cut, 0, 1);
  ring(half.y - cut, 0, top);
  ring(half.y, cut, top);
  Loft(rings, 8);
}

void Sculpture::Prism(const std::vector<Vec2>& outline, float halfDepth, float cut, const Paint& paint) {
  std::vector<Vec2> points = outline;
  if (AreaOf(points) < 0) std::ranges::reverse(points);
  const auto count = static_cast<int32_t>(points.size());
  Vec2 middle(0);
  for (const Vec2& point : points) middle += point / static_cast<float>(count);

  Shape shape;
  const float inner = halfDepth - cut;
  for (const auto& [z, inset] : {std::pair{-halfDepth, cut}, {-inner, 0}, {inner, 0}, {halfDepth, cut}}) {
    for (const Vec2& point : points) {
      shape.corners.push_back({Vec3(point - glm::sign(point - middle) * inset, z), paint, {}});
    }
  }
  for (int32_t i = 0; i < count; ++i) {
    const int32_t next = (i + 1) % count, last = 3 * count;
    for (int32_t ring = 0; ring < last; ring += count) {
      shape.faces.push_back({ring + i, ring + next, ring + count + next, ring + count + i});
    }
    if (i == 0 || next == 0) continue;
    shape.faces.push_back({0, next, i, -1});
    shape.faces.push_back({last, last + i, last + next, -1});
  }
  Add(shape);
}

void Sculpture::Tube(const std::vector<Vec3>& path, const std::vector<float>& halves, const Paint& paint,
                     Hold hold, int32_t sides, float flat, const Holding& holding, Paint end) {
  std::vector<Ring> rings;
  for (size_t i = 0; i < path.size(); ++i) {
    const Vec3 way = path[std::min(i + 1, path.size() - 1)] - path[i == 0 ? 0 : i - 1];
    const float part = static_cast<float>(i) / static_cast<float>(path.size() - 1);
    const float half = halves[std::min(i, halves.size() - 1)];
    rings.push_back({path[i], Vec2(half, half * flat), end.color.a > 0 ? paint.Mixed(end, part) : paint, hold,
                     0, Along(way)});
  }
  Loft(rings, sides, holding);
}

void Sculpture::Hoop(Vec3 center, float radius, float half, const Paint& paint, Hold hold, Quat turn,
                     int32_t sides) {
  Shape shape;
  constexpr int32_t around = 4;
  for (int32_t i = 0; i < sides; ++i) {
    const float angle = static_cast<float>(i) / static_cast<float>(sides) * full;
    const Vec3 out(std::cos(angle), 0, std::sin(angle));
    for (int32_t j = 0; j < around; ++j) {
      const float small = static_cast<float>(j) / around * full;
      const Vec3 point = out * (radius + std::cos(small) * half) + Vec3(0, std::sin(small) * half, 0);
      shape.corners.push_back({center + turn * point, paint, hold});
    }
  }
  for (int32_t i = 0; i < sides; ++i) {
    for (int32_t j = 0; j < around; ++j) {
      const int32_t next = (i + 1) % sides, up = (j + 1) % around;
      shape.faces.push_back({i * around + j, i * around + up, next * around + up, next * around + j});
    }
  }
  Add(shape);
}

void Sculpture::Leaf(Vec3 center, const std::vector<Vec2>& outline, float thick, const Paint& paint,
                     Hold hold, Quat turn, const Paint* edge) {
  Shape shape;
  Vec2 middle(0);
  for (const Vec2& point : outline) middle += point / static_cast<float>(outline.size());
  for (const Vec2& point : outline) {
    shape.corners.push_back({center + turn * Vec3(point, 0), edge ? *edge : paint, hold});
  }
  const auto count = static_cast<int32_t>(outline.size());
  shape.corners.push_back({center + turn * Vec3(middle, thick), paint, hold});
  shape.corners.push_back({center + turn * Vec3(middle, -thick), paint, hold});
  const float area = AreaOf(outline);
  for (int32_t i = 0; i < count; ++i) {
    int32_t a = i, b = (i + 1) % count;
    if (area < 0) std::swap(a, b);
    shape.faces.push_back({count, a, b, -1});
    shape.faces.push_back({count + 1, b, a, -1});
  }
  Add(shape);
}

void Sculpture::Sheet(const std::vector<std::vector<Vec3>>& rows, const Paint& outside, const Paint& inside,
                      const Holding& holding, const Paint* hem) {
  const auto height = static_cast<int32_t>(rows.size()), width = static_cast<int32_t>(rows[0].size());
  for (const bool front : {true, false}) {
    Shape shape;
    shape.isOpen = true;
    for (int32_t row = 0; row < height; ++row) {
      const float low = static_cast<float>(row) / static_cast<float>(height - 1);
      for (const Vec3& point : rows[row]) {
        Paint paint = front ? outside : inside;
        if (hem && row >= height - 2) paint = *hem;
        shape.corners.push_back({point, paint.Mixed(paint.Darker(0.7f), low * 0.5f), holding(point)});
      }
    }
    for (int32_t row = 0; row + 1 < height; ++row) {
      for (int32_t i = 0; i + 1 < width; ++i) {
        const int32_t a = row * width + i, b = a + 1, c = b + width, d = a + width;
        shape.faces.push_back(front ? std::array{a, b, c, d} : std::array{d, c, b, a});
      }
    }
    Add(shape);
  }
}

void Sculpture::Bowl(const std::vector<std::vector<Vec3>>& rows, const std::vector<Paint>& paints,
                     const Holding& holding) {
  Shape shape;
  shape.isOpen = true;
  for (size_t row = 0; row < rows.size(); ++row) {
    for (const Vec3& point : rows[row]) shape.corners.push_back({point, paints[row], holding(point)});
  }
  const auto around = static_cast<int32_t>(rows[0].size()), count = static_cast<int32_t>(rows.size());
  for (int32_t row = 0; row + 1 < count; ++row) {
    const int32_t low = row * around, high = low + around;
    const bool closes = rows[row + 1].size() == 1;
    for (int32_t i = 0; i < around; ++i) {
      const int32_t next = (i + 1) % around;
      shape.faces.push_back(closes ? std::array{low + i, high, low + next, -1}
                                   : std::array{low + i, high + i, high + next, low + next});
    }
  }
  Add(shape);
}

void Sculpture::Plane(const std::vector<Vec3>& outline, const Paint& paint, const std::vector<Hold>& holds) {
  Shape shape;
  shape.isOpen = true;
  for (size_t i = 0; i < outline.size(); ++i) shape.corners.push_back({outline[i], paint, holds[i]});
  const auto count = static_cast<int32_t>(outline.size());
  for (int32_t i = 1; i + 1 < count; i += 2) shape.faces.push_back({0, i, i + 1, i + 2 < count ? i + 2 : -1});
  Add(shape);
}

// --- from shapes to triangles

void Sculpture::Place(Shape& shape) const {
  Bounds extent;
  for (Corner& corner : shape.corners) {
    corner.position = Vec3(manner.place * Vec4(corner.position, 1));
    if (manner.rough > 0) corner.position += glm::mat3(manner.place) * Stray(corner.position) * manner.rough;
    extent.Grow(corner.position);
  }
  if (manner.foot > 0 && extent.Size().y > 0) {
    for (Corner& corner : shape.corners) {
      corner.paint =
          corner.paint.Darker(1 - manner.foot * (extent.high.y - corner.position.y) / extent.Size().y);
    }
  }
  const bool mirrored = glm::determinant(manner.place) < 0;
  if (!mirrored) return;
  for (auto& face : shape.faces) std::swap(face[0], face[2]);
}

void Sculpture::AddInside(const Shape& shape) {
  if (shape.isOpen) return;
  Inside inside{.bone = shape.corners[0].hold.bone};
  for (const Corner& corner : shape.corners) {
    if (corner.hold.part > 0 || corner.hold.bone != inside.bone) return;
    inside.bounds.Grow(corner.position);
  }
  const auto put = [&](int32_t a, int32_t b, int32_t c) {
    const Vec3 at = shape.corners[a].position;
    const Vec3 facing = FacingOf(at, shape.corners[b].position, shape.corners[c].position);
    if (facing != Vec3(0)) inside.planes.emplace_back(facing, -Dot(facing, at));
  };
  for (const auto& face : shape.faces) {
    put(face[0], face[1], face[2]);
    if (face[3] >= 0) put(face[2], face[3], face[0]);
  }
  inside.bounds.low -= touching, inside.bounds.high += touching;
  _insides.push_back(std::move(inside));
}

// Whether another shape hides this triangle completely, which it also does by touching it. But a triangle
// that lies on a plane and faces the same way is seen.
bool Sculpture::IsBuried(std::span<const Vertex, 3> triangle) const {
  const int32_t bone = triangle[0].hold.bone;
  for (const Vertex& corner : triangle) {
    if (corner.hold.part > 0 || corner.hold.bone != bone) return false;
  }
  const Vec3 facing = FacingOf(triangle[0].position, triangle[1].position, triangle[2].position);
  return std::ranges::any_of(_insides, [&](const Inside& inside) {
    const auto holds = [&](const Vertex& corner) { return inside.bounds.Contains(corner.position); };
    if (inside.bone != bone || !std::ranges::all_of(triangle, holds)) return false;
    return std::ranges::all_of(inside.planes, [&](const Vec4& plane) {
      const auto height = [&](int32_t corner) {
        return Dot(Vec3(plane), triangle[corner].position) + plane.w;
      };
      const auto [lowest, highest] = std::minmax({height(0), height(1), height(2)});
      return highest < touching && (lowest < -touching || Dot(Vec3(plane), facing) < 0);
    });
  });
}

bool Sculpture::IsTurnedAway(std::span<const Vertex, 3> triangle) const {
  const Vec3 at = triangle[0].position;
  const Vec3 facing = FacingOf(at, triangle[1].position, triangle[2].position);
  return !eyes.empty() && std::ranges::all_of(eyes, [&](Vec3 eye) { return Dot(facing, eye - at) < 0; });
}

void Sculpture::LeaveOutHidden() {
  std::vector<Vertex> seen;
  for (size_t i = _vertices.size(); i > 0; i -= 3) {
    const std::span<const Vertex, 3> triangle(&_vertices[i - 3], 3);
    if (!IsTurnedAway(triangle) && !IsBuried(triangle))
      seen.insert(seen.end(), triangle.begin(), triangle.end());
  }
  _vertices = std::move(seen);
}

// A normal is the sum of one part for the face and one for the corner, so that faces can share corners.
void Sculpture::Add(Shape shape) {
  Place(shape);
  AddInside(shape);
  std::vector<Vec3> flat, smooth(shape.corners.size(), Vec3(0));
  for (const auto& face : shape.faces) {
    const Vec3 a = shape.corners[face[0]].position, b = shape.corners[face[1]].position,
               c = shape.corners[face[2]].position;
    Vec3 facing = glm::cross(b - a, c - a);
    if (face[3] >= 0) facing += glm::cross(c - a, shape.corners[face[3]].position - a);
    flat.push_back(Normalize(facing * 1000.0f));
    for (const int32_t corner : face) {
      if (corner >= 0) smooth[corner] += facing;
    }
  }
  for (Vec3& normal : smooth) normal = Normalize(normal * 1000.0f);

  // These sums should have the length 1.
  std::vector<float> lengths(shape.corners.size(), 0), faces(shape.corners.size(), 0);
  std::vector<Facet> facets;
  for (size_t i = 0; i < shape.faces.size(); ++i) {
    float length = 0, corners = 0;
    for (const int32_t corner : shape.faces[i]) {
      if (corner < 0) continue;
      const float sum = Length(Lerp(flat[i], smooth[corner], softness));
      length += sum, ++corners;
      lengths[corner] += sum, ++faces[corner];
    }
    facets.push_back({flat[i] * (1 - softness) * corners / std::max(length, 0.1f)});
  }
  for (size_t i = 0; i < smooth.size(); ++i) smooth[i] *= softness * faces[i] / std::max(lengths[i], 0.1f);

  for (size_t i = 0; i < shape.faces.size(); ++i) {
    const auto& face = shape.faces[i];
    if (flat[i] == Vec3(0)) continue;
    _chance = _chance * 1664525 + 1013904223;
    facets[i].stroke = 1 + (static_cast<float>(_chance >> 16 & 255) / 255 - 0.5f) * manner.strokes;
    const bool striped = std::ranges::binary_search(shape.striped, i);
    const auto put = [&](int32_t a, int32_t b, int32_t c) {
      if (FacingOf(shape.corners[a].position, shape.corners[b].position, shape.corners[c].position) ==
          Vec3(0))
        return;
      for (const int32_t corner : {a, b, c}) {
        const Corner& from = shape.corners[corner];
        _vertices.push_back(
            {from.position, smooth[corner], striped ? *manner.stripes : from.paint, from.hold, facets[i]});
      }
    };
    put(face[0], face[1], face[2]);
    if (face[3] >= 0) put(face[2], face[3], face[0]);
  }
}

Bounds Sculpture::Extent() const {
  Bounds bounds;
  for (const Vertex& vertex : _vertices) bounds.Grow(vertex.position);
  return bounds;
}

std::unique_ptr<Mesh> Sculpture::Finish(const std::vector<std::string>& boneNames,
                                        const std::vector<Vec3>& bones) const {
  auto mesh = std::make_unique<Mesh>();
  std::vector<Vec3> positions, normals;
  std::vector<Color32> colors;
  std::vector<Vec2> surfaces;
  std::vector<BoneWeights> weights;
  std::vector<uint32_t> triangles;
  std::vector<Facet> facets;
  const float height = std::max(Extent().high.y, 0.1f);
  mesh->boneBounds.resize(bones.size());

  std::map<std::array<int32_t, 10>, uint32_t> known;  // equal vertices are stored once
  for (const Vertex& vertex : _vertices) {
    // Figures are lighter at the top, and darker towards the ground.
    const float up = Clamp01(vertex.position.y / height);
    const float shade = vertex.paint.glow > 0 ? 1 : 1 - this->shade + (this->shade + 0.02f) * std::sqrt(up);
    const Color color{vertex.paint.color.r * shade, vertex.paint.color.g * shade,
                      vertex.paint.color.b * (shade + (1 - shade) * 0.3f), 1};
    const auto part = static_cast<uint8_t>(RoundToInt(Clamp01(vertex.hold.part) * 255));
    BoneWeights held;
    held.bones = {static_cast<uint8_t>(vertex.hold.bone), static_cast<uint8_t>(vertex.hold.other), 0, 0};
    held.weights = {static_cast<uint8_t>(255 - part), part, 0, 0};

    const auto whole = [](float value, float steps) { return RoundToInt(value * steps); };
    const Color32 color32 = color;
    const std::array<int32_t, 10> key = {whole(vertex.position.x, 10000),
                                         whole(vertex.position.y, 10000),
                                         whole(vertex.position.z, 10000),
                                         whole(vertex.normal.x, 500),
                                         whole(vertex.normal.y, 500),
                                         whole(vertex.normal.z, 500),
                                         color32.r << 16 | color32.g << 8 | color32.b,
                                         held.bones[0] << 16 | held.bones[1] << 8 | part,
                                         whole(vertex.paint.glow, 100),
                                         whole(vertex.paint.metal, 100)};
    const auto [found, isNew] = known.emplace(key, static_cast<uint32_t>(positions.size()));
    triangles.push_back(found->second);
    if (triangles.size() % 3 == 0) facets.push_back(vertex.facet);
    if (!isNew) continue;
    positions.push_back(vertex.position);
    normals.push_back(vertex.normal);
    colors.push_back(color32);
    surfaces.emplace_back(vertex.paint.glow, vertex.paint.metal);
    weights.push_back(held);
    mesh->boneBounds[vertex.hold.bone].Grow(vertex.position - bones[vertex.hold.bone]);
    if (part > 0) mesh->boneBounds[vertex.hold.other].Grow(vertex.position - bones[vertex.hold.other]);
  }
  mesh->SetPositions(std::move(positions));
  mesh->SetNormals(std::move(normals));
  mesh->SetColors(std::move(colors));
  mesh->SetUvs2(std::move(surfaces));
  mesh->SetWeights(std::move(weights));
  mesh->SetTriangles(std::move(triangles));
  mesh->ShareFacets(facets);
  mesh->boneNames = boneNames;
  for (const Vec3& bone : bones) {
    Mat4 back(1);
    back[3] = Vec4(-bone, 1);
    mesh->bindPoses.push_back(back);
  }
  return mesh;
}
