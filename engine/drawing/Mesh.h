#pragma once

#include "engine/base/Bounds.h"
#include "engine/content/Asset.h"
#include "engine/drawing/Formats.h"
#include "engine/drawing/Image.h"

// Up to four bones that move a vertex, with weights that make 255 together.
struct BoneWeights {
  std::array<uint8_t, 4> bones{};
  std::array<uint8_t, 4> weights{255, 0, 0, 0};
};

// What a flat triangle has as a whole. Its last corner knows it, so that triangles can share their corners.
struct Facet {
  Vec3 normal = Vec3(0);  // is added to those of the corners
  float stroke = 1;       // how bright its paint is
  bool operator==(const Facet&) const = default;
};

// Vertices, and triangles between them in one or more parts, a material each. The lists may be set in any
// order; one whose length does not fit the positions counts as not set. The front of a triangle a, b, c is
// where (b - a) x (c - a) points.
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
  // One for each triangle. Corners are turned within them, and copied where one would have to know two
  // facets.
  void ShareFacets(const std::vector<Facet>& ofTriangles);
  void SetTriangles(std::vector<uint32_t> indices, int32_t part = 0);
  void SetTopology(Topology topology) { _topology = topology; }
  void SetPartCount(int32_t count) { _parts.resize(count); }
  // For one that is refilled every frame.
  void SetChangesOften() { _changesOften = true; }
  void Clear();

  const Bounds& LocalBounds() const;
  // For a shader that reads nothing but places: of all vertices that always move together, only one.
  const Mesh& Outline() const;

  // How each bone's place leads from the mesh: its inverse when the mesh was made.
  std::vector<Mat4> bindPoses;
  std::vector<std::string> boneNames;
  std::vector<Bounds> boneBounds;  // of the vertices that each bone moves, in the bone's own space

  // As the packing tool writes it.
  std::string Save() const;
  static std::unique_ptr<Mesh> Load(std::string_view bytes);  // throws std::runtime_error when damaged

  void Draw(int32_t part, int32_t times = 1) const;
  // For a solid part: of a large one only the pieces that may be seen, the nearest first.
  void DrawSeen(int32_t part, const Mat4& toView) const;  // the matrix leads to where -1 to 1 is seen
  uint32_t Order() const { return _order; }               // grows with each new mesh, to sort by
  uint32_t Changes() const { return _changes; }

 private:
  void Changed() {
    _stale = true;
    _outline.reset();
    ++_changes;
  }
  void Fill() const;
  void CutIntoPieces(const std::vector<uint32_t>& indices) const;

  // So many triangles that follow each other, and so mostly lie near each other.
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
