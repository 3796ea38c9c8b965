#include "game/render/GenerateMesh.h"

namespace {

struct Lists {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<Color32> colors;
  std::vector<uint32_t> triangles;

  void Add(Vec3 position, Vec3 normal, Vec2 uv) {
    positions.push_back(position);
    normals.push_back(normal);
    uvs.push_back(uv);
  }

  // Adds triangles between vertices that were added row by row. The parameters count the gaps.
  void Weave(uint32_t rows, uint32_t columns) {
    for (uint32_t row = 0; row < rows; ++row) {
      for (uint32_t column = 0; column < columns; ++column) {
        const uint32_t a = row * (columns + 1) + column, b = a + columns + 1;
        triangles.insert(triangles.end(), {a, b, a + 1, a + 1, b, b + 1});
      }
    }
  }

  void MoveTo(Mesh& mesh) {
    mesh.SetChangesOften();
    mesh.Clear();
    mesh.SetPositions(std::move(positions));
    mesh.SetNormals(std::move(normals));
    mesh.SetUvs(std::move(uvs));
    mesh.SetColors(std::move(colors));
    mesh.SetTriangles(std::move(triangles));
  }
};

float Part(int32_t index, int32_t count) {
  return static_cast<float>(index) / static_cast<float>(count);
}

// The directions right and forward on a flat shape.
std::pair<Vec3, Vec3> FrameAround(Vec3 up, float degrees) {
  const Vec3 right = GenerateMesh::Perpendicular(up);
  const Quat turn = AngleAxis(degrees, up);
  return {turn * right, turn * Cross(up, right)};
}

void AddStrip(Lists& lists, const GenerateMesh::BisectingPlanesDesc& strip, Vec3 spread, float width,
              Vec3 facing) {
  const int32_t segments = std::max(strip.numSegments, 1);
  for (int32_t segment = 0; segment < segments; ++segment) {
    const auto first = static_cast<uint32_t>(lists.positions.size());
    for (const int32_t joint : {segment, segment + 1}) {
      const float t = Part(joint, segments);
      const Vec3 middle = strip.forward * strip.length * t;
      const Vec3 aside = spread * width * 0.5f * Lerp(strip.startScale, strip.endScale, t);
      const Vec3 normal = strip.useNormals ? facing : joint == 0 || joint == segments ? Vec3(0) : spread;
      const float u = strip.stretchUVs ? t : static_cast<float>(joint - segment);
      lists.Add(middle + aside, normal, {u, 0});
      lists.Add(middle - aside, -normal, {u, 1});
      lists.colors.resize(lists.positions.size(), Lerp(strip.startColor, strip.endColor, t));
    }
    for (const uint32_t corner : {0u, 1u, 2u, 1u, 3u, 2u}) lists.triangles.push_back(first + corner);
  }
}

}  // namespace

Vec3 GenerateMesh::Perpendicular(Vec3 vector) {
  const Vec3 across = Cross(vector, {1, 0, 0});
  return Normalize(Near(across, Vec3(0)) ? Cross(vector, {0, 1, 0}) : across);
}

void GenerateMesh::Disk(Mesh& mesh, const DiskDesc& disk) {
  const int32_t rings = std::max(disk.ringSegments, 1), sectors = std::max(disk.thetaSegments, 4);
  const auto [right, forward] = FrameAround(disk.up, disk.rotationAngle);
  Lists lists;
  for (int32_t ring = 0; ring <= rings; ++ring) {
    const float weight = disk.weights.empty() ? Part(ring, rings) : disk.weights.at(ring);
    const float turned = Part(ring, sectors) * (disk.halfRotation ? 0.5f : 1);
    for (int32_t sector = 0; sector <= sectors; ++sector) {
      const float angle = (turned + Part(sector, sectors)) * 2 * Pi;
      const Vec2 flat = Vec2(std::cos(angle), std::sin(angle)) * weight;
      const Vec3 position = (right * flat.x + forward * flat.y) * disk.radius;
      lists.Add(position, disk.useNormal ? disk.up : Normalize(position), flat * 0.5f + 0.5f);
    }
    const size_t color = std::min<size_t>(ring, disk.colors.size() - 1);
    lists.colors.resize(lists.positions.size(), disk.colors.empty() ? Color32() : disk.colors[color]);
  }
  lists.Weave(rings, sectors);
  lists.MoveTo(mesh);
}

void GenerateMesh::Plane(Mesh& mesh, const PlaneDesc& plane) {
  const int32_t columns = std::max(plane.widthSegments, 1), rows = std::max(plane.heightSegments, 1);
  const auto [right, forward] = FrameAround(plane.up, plane.rotationAngle);
  const Vec3 across = right * plane.width, along = forward * plane.height;
  const Vec3 origin = plane.topLeftCenter ? plane.center : plane.center - (across + along) * 0.5f;
  const Rect& uv = plane.uvRect;
  Lists lists;
  for (int32_t column = 0; column <= columns; ++column) {
    for (int32_t row = 0; row <= rows; ++row) {
      const float x = Part(column, columns), y = Part(row, rows);
      lists.Add(origin + across * x + along * y, plane.up, {uv.x + uv.w * x, uv.y + uv.h * y});
    }
  }
  lists.Weave(columns, rows);
  lists.MoveTo(mesh);
}

void GenerateMesh::BisectingPlanes(Mesh& mesh, const BisectingPlanesDesc& planes) {
  const Vec3 right = Cross(planes.up, planes.forward);
  Lists lists;
  AddStrip(lists, planes, planes.up, planes.height, right);
  AddStrip(lists, planes, right, planes.width, planes.up);
  lists.MoveTo(mesh);
}

void GenerateMesh::Line(Mesh& mesh, Vec3 start, Vec3 end, float width, int32_t numSegments, Vec3 up,
                        bool stretchUVs, float endScale, float startScale, bool useNormals) {
  const BisectingPlanesDesc strip{.length = Distance(start, end),
                                  .numSegments = numSegments,
                                  .forward = Normalize(end - start),
                                  .stretchUVs = stretchUVs,
                                  .startScale = startScale,
                                  .endScale = endScale,
                                  .useNormals = useNormals};
  Lists lists;
  AddStrip(lists, strip, Cross(up, strip.forward), width, up);
  lists.MoveTo(mesh);
}

void GenerateMesh::SetPlaneColor(Mesh& mesh, int32_t widthSegments, int32_t heightSegments, Color topLeft,
                                 Color topRight, Color bottomLeft, Color bottomRight) {
  const int32_t columns = std::max(widthSegments, 1), rows = std::max(heightSegments, 1);
  std::vector<Color32> colors;
  for (int32_t column = 0; column <= columns; ++column) {
    const float x = Part(column, columns);
    for (int32_t row = 0; row <= rows; ++row) {
      colors.push_back(Lerp(Lerp(topLeft, topRight, x), Lerp(bottomLeft, bottomRight, x), Part(row, rows)));
    }
  }
  mesh.SetColors(std::move(colors));
}

void GenerateMesh::SetMeshColor(Mesh& mesh, Color32 color) {
  mesh.SetColors(std::vector(mesh.Positions().size(), color));
}
