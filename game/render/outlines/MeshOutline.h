#pragma once

#include "engine/drawing/Renderer.h"

// Thin strips along the edges of its object's mesh, made once.
class MeshOutline final : public Component {
 public:
  struct LineSegment {
    Vec3 p0, p1;
    Vec3 fn;  // the normal of the surface that it borders

    bool operator==(const LineSegment& other) const;
  };

  static void Describe(Type<MeshOutline>& type);

  Ref<Material> outlineMaterial;
  float lineWidth = 0.01f;

  void OnFirstFrame() override;

  // Leaves out the edges between two triangles of the same flat surface.
  static std::vector<LineSegment> ComputeEdges(const Mesh& mesh);
  static void CreateTriangleMesh(const std::vector<LineSegment>& segments, Mesh& mesh, float size);
};
