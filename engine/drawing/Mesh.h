#pragma once

#include "engine/base/Bounds.h"
#include "engine/content/Asset.h"
#include "engine/drawing/Formats.h"
#include "engine/drawing/Image.h"

// Up to four bones that move a vertex, with weights that add up to 255.
struct BoneWeights {
  std::array<uint8_t, 4> bones{};
  std::array<uint8_t, 4> weights{255, 0, 0, 0};
};

// Data of a whole flat triangle, stored with its last corner, so that triangles can share their corners.
struct Facet {
  Vec3 normal = Vec3(0);  // is added to those of the corners
  float stroke = 1;       // how bright its paint is
  bool operator==(const Facet&) const = default;
};

// Vertices, and the triangles between them in one or more parts, each with its own material. The lists may be
// set in any order. A list whose length differs from that of the positions is ignored. The front of a
// triangle a, b, c is the side that (b - a) x (c - a) points to.
class Mesh : public Asset {
 public:
  Mesh();
  Mesh(const Mesh&) = delete;
  ~Mesh() override;

  const std::vector<Vec3>& Positions() const { return _positions; }
  const std::vector<Vec3>& Normals() const { return _normals; }
  const std::vector<Color32>& Colors() const { return _colors; }
  const std::vector<Vec2>& Uvs() const { return _uvs; }
  const std::vector<Vec2>& Uvs2() const { return _uvs2; }
  const std::vector<BoneWeights>& Weights() const { return _weights; }
  const std::vector<Facet>& Facets() const { return _facets; }
  const std::vector<uint32_t>& Triangles(int32_t part = 0) const { return _parts.at(part); }
  Vec3 FacingAt(size_t corner, int32_t part = 0) const;  // counted in Triangles(part)
  int32_t PartCount() const { return static_cast<int32_t>(_parts.size()); }

  void SetPositions(std::vector<Vec3> positions);
  void SetNormals(std::vector<Vec3> normals);
  void SetColors(std::vector<Color32> colors);
  void SetUvs(std::vector<Vec2> uvs);
  void SetUvs2(std::vector<Vec2> uvs);
  void SetWeights(std::vector<BoneWeights> weights);
  void SetFacets(std::vector<Facet> facets);
  // Sets one facet for each triangle. This rotates the corners within their triangles, and copies a corner
  // that would need two facets.
  void ShareFacets(const std::vector<Facet>& ofTriangles);
  void SetTriangles(std::vector<uint32_t> indices, int32_t part = 0);
  void SetTopology(Topology topology) { _topology = topology; }
  void SetPartCount(int32_t count) { _parts.resize(count); }
  // For a mesh that changes in every frame.
  void SetChangesOften() { _changesOften = true; }
  void Clear();

  const Bounds& LocalBounds() const;
  // For shaders that read only positions: vertices that always move together are merged into one.
  const Mesh& Outline() const;

  // The inverse of each bone's place when the mesh was made.
  std::vector<Mat4> bindPoses;
  std::vector<std::string> boneNames;
  std::vector<Bounds> boneBounds;  // of the vertices that each bone moves, in the bone's own space

  // In the format that the packing tool writes.
  std::string Save() const;
  static std::unique_ptr<Mesh> Load(std::string_view bytes);  // throws std::runtime_error when damaged

  void Draw(int32_t part, int32_t times = 1) const;
  // For a solid part. Of a large one, this draws only the pieces that may be visible, the nearest first.
  void DrawSeen(int32_t part, const Mat4& toView) const;  // the matrix leads to clip space
  uint32_t Order() const { return _order; }               // higher for each new mesh; for sorting
  uint32_t Changes() const { return _changes; }

 private:
  void Changed() {
    _stale = true;
    _outline.reset();
    ++_changes;
  }
  void Fill() const;
  void CutIntoPieces(const std::vector<uint32_t>& indices) const;

  // A number of consecutive triangles, most of which are close to each other.
  struct Piece {
    int32_t part, first, count;
    Bounds bounds;
  };

  uint32_t _order, _changes = 0;
  std::vector<Vec3> _positions, _normals;
  std::vector<Color32> _colors;
  std::vector<Vec2> _uvs, _uvs2;
  std::vector<BoneWeights> _weights;
  std::vector<Facet> _facets;
  std::vector<std::vector<uint32_t>> _parts = {{}};
  Topology _topology = Topology::Triangles;
  bool _changesOften = false;

  mutable std::optional<Bounds> _bounds;
  mutable std::unique_ptr<Mesh> _outline;
  mutable bool _stale = true;
  mutable uint32_t _onDevice = 0;
  mutable std::vector<std::pair<int32_t, int32_t>> _ranges;  // first index and count of each part
  mutable std::vector<Piece> _pieces;
};
