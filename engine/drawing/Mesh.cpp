#include "engine/drawing/Mesh.h"

#include "engine/base/ByteStream.h"
#include "engine/base/HashOf.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/Graphics.h"

static constexpr std::string_view mark = "MESH2";

// Lower levels of quality use only the first bones.
static BoneWeights HeaviestFirst(const BoneWeights& given) {
  std::array<size_t, 4> order{0, 1, 2, 3};
  std::ranges::sort(order, {}, [&](size_t slot) { return std::pair(-given.weights[slot], slot); });
  BoneWeights sorted;
  for (size_t i = 0; i < order.size(); ++i) {
    sorted.bones[i] = given.bones[order[i]];
    sorted.weights[i] = given.weights[order[i]];
  }
  return sorted;
}

Mesh::Mesh() {
  static uint32_t made = 0;
  _order = ++made;
}

Mesh::~Mesh() {
  Graphics::DeleteGeometry(_onDevice);
}

void Mesh::SetPositions(std::vector<Vec3> positions) {
  _positions = std::move(positions);
  _bounds.reset();
  Changed();
}

void Mesh::SetNormals(std::vector<Vec3> normals) {
  _normals = std::move(normals);
  Changed();
}

void Mesh::SetColors(std::vector<Color32> colors) {
  _colors = std::move(colors);
  Changed();
}

void Mesh::SetUvs(std::vector<Vec2> uvs) {
  _uvs = std::move(uvs);
  Changed();
}

void Mesh::SetUvs2(std::vector<Vec2> uvs) {
  _uvs2 = std::move(uvs);
  Changed();
}

void Mesh::SetWeights(std::vector<BoneWeights> weights) {
  _weights = std::move(weights);
  Changed();
}

void Mesh::SetFacets(std::vector<Facet> facets) {
  _facets = std::move(facets);
  Changed();
}

void Mesh::ShareFacets(const std::vector<Facet>& ofTriangles) {
  constexpr Facet unknown{Vec3(0), 0};
  _facets.assign(_positions.size(), unknown);
  std::vector<std::vector<uint32_t>> equal(_positions.size());
  for (uint32_t i = 0; i < equal.size(); ++i) equal[i] = {i};
  const auto copy = [&](uint32_t vertex) {
    const auto copyIn = [&](auto& list) {
      if (!list.empty()) list.push_back(list[vertex]);
    };
    copyIn(_positions), copyIn(_normals), copyIn(_colors), copyIn(_uvs), copyIn(_uvs2), copyIn(_weights);
    _facets.push_back(unknown);
    return equal[vertex].emplace_back(_facets.size() - 1);
  };

  uint32_t* corners = _parts.front().data();
  for (const Facet& facet : ofTriangles) {
    const auto findLast = [&](const Facet& known) {
      for (int32_t turn = 0; turn < 3; ++turn) {
        const auto found =
            std::ranges::find(equal[corners[2]], known, [&](uint32_t i) { return _facets[i]; });
        if (found != equal[corners[2]].end()) {
          corners[2] = *found;
          return true;
        }
        std::rotate(corners, corners + 1, corners + 3);
      }
      return false;
    };
    if (!findLast(facet) && !findLast(unknown)) corners[2] = copy(corners[2]);
    _facets[corners[2]] = facet;
    corners += 3;
  }
  Changed();
}

void Mesh::SetTriangles(std::vector<uint32_t> indices, int32_t part) {
  if (part >= PartCount()) _parts.resize(part + 1);
  _parts.at(part) = std::move(indices);
  _bounds.reset();
  Changed();
}

void Mesh::Clear() {
  _positions.clear();
  _normals.clear();
  _colors.clear();
  _uvs.clear();
  _uvs2.clear();
  _weights.clear();
  _facets.clear();
  _parts = {{}};
  _bounds.reset();
  Changed();
}

Vec3 Mesh::FacingAt(size_t corner, int32_t part) const {
  const std::vector<uint32_t>& triangles = _parts.at(part);
  const uint32_t vertex = triangles.at(corner), last = triangles.at(corner - corner % 3 + 2);
  return Normalize(_normals.at(vertex) + (_facets.empty() ? Vec3(0) : _facets.at(last).normal));
}

const Bounds& Mesh::LocalBounds() const {
  if (!_bounds) {
    _bounds.emplace();
    for (const Vec3& position : _positions) _bounds->Grow(position);
  }
  return *_bounds;
}

const Mesh& Mesh::Outline() const {
  if (_weights.size() != _positions.size()) return *this;
  if (_outline) return *_outline;
  std::vector<Vec3> positions;
  std::vector<BoneWeights> weights;
  std::vector<uint32_t> places;
  std::unordered_map<size_t, uint32_t> known;
  for (size_t i = 0; i < _positions.size(); ++i) {
    const size_t mark = HashOf(std::array{HashOf(_positions[i]), HashOf(_weights[i])});
    const auto [place, isNew] = known.try_emplace(mark, positions.size());
    places.push_back(place->second);
    if (!isNew) continue;
    positions.push_back(_positions[i]);
    weights.push_back(_weights[i]);
  }
  _outline = std::make_unique<Mesh>();
  _outline->SetPositions(std::move(positions));
  _outline->SetWeights(std::move(weights));
  for (int32_t part = 0; part < PartCount(); ++part) {
    std::vector<uint32_t> triangles = _parts[part];
    for (uint32_t& index : triangles) index = index < places.size() ? places[index] : index;
    _outline->SetTriangles(std::move(triangles), part);
  }
  return *_outline;
}

void Mesh::Fill() const {
  const size_t count = _positions.size();
  const bool normals = _normals.size() == count, colors = _colors.size() == count, uvs = _uvs.size() == count,
             uvs2 = _uvs2.size() == count, weights = _weights.size() == count,
             facets = _facets.size() == count;
  const uint32_t format = (normals ? VertexFormat::Normal : 0u) | (colors ? VertexFormat::Color : 0u) |
                          (uvs ? VertexFormat::Uv : 0u) | (uvs2 ? VertexFormat::Uv2 : 0u) |
                          (weights ? VertexFormat::Bones : 0u) | (facets ? VertexFormat::Facet : 0u);
  const size_t stride = sizeof(Vec3) + (normals ? sizeof(Vec3) : 0) + (colors ? sizeof(Color32) : 0) +
                        (uvs ? sizeof(Vec2) : 0) + (uvs2 ? sizeof(Vec2) : 0) +
                        (weights ? sizeof(BoneWeights) : 0) + (facets ? sizeof(Facet) : 0);
  // Reused for all meshes, because getting new memory from the system takes longer than filling it.
  static std::vector<std::byte> vertices;
  static std::vector<uint32_t> indices;
  vertices.resize(count * stride);
  std::byte* to = vertices.data();
  const auto put = [&to](const auto& value) {
    std::memcpy(to, &value, sizeof value);
    to += sizeof value;
  };
  for (size_t i = 0; i < count; ++i) {
    put(_positions[i]);
    if (normals) put(_normals[i]);
    if (colors) put(_colors[i]);
    if (uvs) put(_uvs[i]);
    if (uvs2) put(_uvs2[i]);
    if (weights) put(HeaviestFirst(_weights[i]));
    if (facets) put(_facets[i]);
  }

  indices.clear();
  _ranges.clear();
  for (const std::vector<uint32_t>& part : _parts) {
    const size_t first = indices.size();
    // An index beyond the vertices would read other memory.
    const bool sound = std::ranges::all_of(part, [&](uint32_t index) { return index < count; });
    if (sound) indices.insert(indices.end(), part.begin(), part.end());
    _ranges.emplace_back(first, indices.size() - first);
  }
  if (!_onDevice) _onDevice = Graphics::MakeGeometry();
  Graphics::FillGeometry(_onDevice, format, vertices, indices, _changesOften);
  CutIntoPieces(indices);
}

void Mesh::CutIntoPieces(const std::vector<uint32_t>& indices) const {
  constexpr int32_t pieceSize = 3 * 256;
  _pieces.clear();
  if (_changesOften || _topology != Topology::Triangles) return;
  for (int32_t part = 0; part < PartCount(); ++part) {
    const auto [first, count] = _ranges[part];
    if (count < 2 * pieceSize) continue;
    for (int32_t at = first; at < first + count; at += pieceSize) {
      Piece& piece = _pieces.emplace_back(Piece{part, at, std::min(pieceSize, first + count - at)});
      for (int32_t i = at; i < at + piece.count; ++i) piece.bounds.Grow(_positions[indices[i]]);
    }
  }
}

void Mesh::Draw(int32_t part, int32_t times) const {
  if (!Graphics::IsOpen() || _parts.empty()) return;
  if (std::exchange(_stale, false)) Fill();
  // More materials than parts: the last part is drawn again.
  const auto [first, count] = _ranges[std::min(part, PartCount() - 1)];
  Graphics::Draw(_onDevice, _topology, first, count, times);
}

void Mesh::DrawSeen(int32_t part, const Mat4& toView) const {
  if (!Graphics::IsOpen()) return;
  if (std::exchange(_stale, false)) Fill();
  if (std::ranges::count(_pieces, part, &Piece::part) == 0) return Draw(part);
  const Frustum view(toView);
  std::vector<std::pair<float, const Piece*>> seen;
  for (const Piece& piece : _pieces) {
    if (piece.part == part && view.Meets(piece.bounds))
      seen.emplace_back((toView * Vec4(piece.bounds.Center(), 1)).z, &piece);
  }
  std::ranges::sort(seen);
  for (const auto& [depth, piece] : seen) Graphics::Draw(_onDevice, _topology, piece->first, piece->count);
}

std::string Mesh::Save() const {
  ByteWriter out;
  out.Write(mark);
  out.Write(_positions);
  out.Write(_normals);
  out.Write(_colors);
  out.Write(_uvs);
  out.Write(_uvs2);
  out.Write(_weights);
  out.Write(_facets);
  out.Write(static_cast<uint32_t>(_parts.size()));
  for (const std::vector<uint32_t>& part : _parts) out.Write(part);
  out.Write(static_cast<uint32_t>(boneNames.size()));
  for (const std::string& name : boneNames) out.Write(name);
  out.Write(bindPoses);
  out.Write(boneBounds);
  return out.Take();
}

std::unique_ptr<Mesh> Mesh::Load(std::string_view bytes) {
  ByteReader in(bytes);
  if (in.Text() != mark) throw std::runtime_error("this is no mesh");
  auto mesh = std::make_unique<Mesh>();
  in.Read(mesh->_positions);
  in.Read(mesh->_normals);
  in.Read(mesh->_colors);
  in.Read(mesh->_uvs);
  in.Read(mesh->_uvs2);
  in.Read(mesh->_weights);
  in.Read(mesh->_facets);
  mesh->_parts.resize(in.Count());
  for (std::vector<uint32_t>& part : mesh->_parts) in.Read(part);
  mesh->boneNames.resize(in.Count());
  for (std::string& name : mesh->boneNames) name = in.Text();
  in.Read(mesh->bindPoses);
  in.Read(mesh->boneBounds);
  return mesh;
}

static const ResourceLoader loader(typeid(Mesh), ".mesh",
                                   [](const std::string&, std::string bytes) { return Mesh::Load(bytes); });
