#include "game/render/MathHelper.h"

std::optional<Ray> MathHelper::PlaneFromMeshFilter(const MeshRenderer& renderer) {
  const Mesh* mesh = renderer.UsedMesh();
  if (!mesh || mesh->Triangles().size() < 3) return std::nullopt;
  const auto corner = [&](size_t index) {
    return renderer.Owner().ToWorld(mesh->Positions().at(mesh->Triangles()[index]));
  };
  const Vec3 a = corner(0);
  return Ray{a, Normalize(Cross(corner(1) - a, corner(2) - a))};
}

float MathHelper::GameObjectRadius(const Object& object) {
  float radius = 0;
  for (const Ref<MeshRenderer>& renderer : object.GetAllInTree<MeshRenderer>())
    radius = std::max(radius, Length(renderer->WorldBounds().Size()) / 2);
  return radius;
}

bool MathHelper::IsSphereContained(Vec3 center, float radius, const std::vector<Ray>& planes) {
  return std::ranges::all_of(
      planes, [&](const Ray& plane) { return Dot(center - plane.origin, plane.direction) >= radius; });
}

Vec3 MathHelper::Average(const std::vector<Vec3>& points) {
  Vec3 sum(0);
  for (const Vec3& point : points) sum += point;
  return sum / static_cast<float>(points.size());
}
