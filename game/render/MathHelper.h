#pragma once

#include "engine/drawing/Renderer.h"

// Questions about shapes.
class MathHelper {
 public:
  // --- nobody asks these yet
  // The plane of the mesh's first triangle, with its front; nothing for a mesh without one.
  static std::optional<Ray> PlaneFromMeshFilter(const MeshRenderer& renderer);
  static float GameObjectRadius(const Object& object);  // of its largest mesh
  // Whether it lies wholly in front of each plane, or touches it.
  static bool IsSphereContained(Vec3 center, float radius, const std::vector<Ray>& planes);
  static Vec3 Average(const std::vector<Vec3>& points);
};
