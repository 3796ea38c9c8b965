#pragma once

#include "engine/drawing/Renderer.h"

// Helpers for shapes.
class MathHelper {
 public:
  // --- used only by tests so far
  // The plane of the mesh's first triangle, and its front; empty if the mesh has no triangles.
  static std::optional<Ray> PlaneFromMeshFilter(const MeshRenderer& renderer);
  static float GameObjectRadius(const Object& object);  // of its largest mesh
  // Whether the whole sphere is in front of each plane, or touches it.
  static bool IsSphereContained(Vec3 center, float radius, const std::vector<Ray>& planes);
  static Vec3 Average(const std::vector<Vec3>& points);
};
