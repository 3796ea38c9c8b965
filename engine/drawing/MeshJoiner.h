#pragma once

#include "engine/drawing/Mesh.h"

// Makes one mesh from parts of others, each moved to its place. Where only some of the parts have certain
// data, the others get plain values.
class MeshJoiner {
 public:
  void Add(const Mesh& mesh, int32_t part, const Mat4& place);
  size_t VertexCount() const { return _positions.size(); }
  std::unique_ptr<Mesh> Take();  // and starts again

 private:
  std::vector<Vec3> _positions, _normals;
  std::vector<Color32> _colors;
  std::vector<Vec2> _uvs, _uvs2;
  std::vector<Facet> _facets;
  std::vector<uint32_t> _triangles;
};
