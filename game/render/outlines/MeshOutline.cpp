#include "game/render/outlines/MeshOutline.h"

#include "engine/objects/References.h"

static const Json::Registered<MeshOutline> registered;

void MeshOutline::Describe(Type<MeshOutline>& type) {
  type.Base<Component>();
  type.Field("outlineMaterial", &MeshOutline::outlineMaterial);
  type.Field("lineWidth", &MeshOutline::lineWidth);
}

bool MeshOutline::LineSegment::operator==(const LineSegment& other) const {
  return Near(fn, other.fn) &&
         ((Near(p0, other.p0) && Near(p1, other.p1)) || (Near(p0, other.p1) && Near(p1, other.p0)));
}

std::vector<MeshOutline::LineSegment> MeshOutline::ComputeEdges(const Mesh& mesh) {
  std::vector<LineSegment> edges;
  for (int32_t part = 0; part < mesh.PartCount(); ++part) {
    const std::vector<uint32_t>& triangles = mesh.Triangles(part);
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
      const Vec3 normal = mesh.Facets().empty() ? mesh.Normals().at(triangles[first])
                                                : mesh.Facets().at(triangles[first + 2]).normal;
      for (size_t corner = 0; corner < 3; ++corner) {
        const LineSegment edge{mesh.Positions().at(triangles[first + corner]),
                               mesh.Positions().at(triangles[first + (corner + 1) % 3]), normal};
        // If an edge is found twice, both are removed.
        const auto held = std::ranges::find(edges, edge);
        held == edges.end() ? edges.push_back(edge) : void(edges.erase(held));
      }
    }
  }
  return edges;
}

void MeshOutline::CreateTriangleMesh(const std::vector<LineSegment>& segments, Mesh& mesh, float size) {
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<uint32_t> triangles;
  for (const LineSegment& segment : segments) {
    const auto first = static_cast<uint32_t>(positions.size());
    const Vec3 aside = Normalize(Cross(segment.fn, Normalize(segment.p0 - segment.p1))) * size;
    for (const Vec3& corner : {segment.p0, segment.p0 + aside, segment.p1 + aside, segment.p1})
      positions.push_back(corner);
    for (const Vec2& uv : {Vec2(0, 1), Vec2(0, 0), Vec2(1, 0), Vec2(1, 1)}) uvs.push_back(uv);
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
  }
  mesh.Clear();
  mesh.SetPositions(std::move(positions));
  mesh.SetUvs(std::move(uvs));
  mesh.SetTriangles(std::move(triangles));
}

void MeshOutline::OnFirstFrame() {
  const Ref<MeshRenderer> of = Owner().Get<MeshRenderer>();
  if (!of || !of->SharedMesh()) return;
  const std::vector<LineSegment> edges = ComputeEdges(*of->SharedMesh());
  if (edges.empty()) return;
  auto mesh = std::make_unique<Mesh>();
  CreateTriangleMesh(edges, *mesh, lineWidth);
  const Ref<Object> outline = Object::Create("outline", &Owner());
  outline->SetLayer(Owner().Layer());
  auto& renderer = outline->Add<MeshRenderer>();
  renderer.SetSharedMaterials({outlineMaterial});
  renderer.SetOwnMesh(std::move(mesh));
}
