#include "engine/drawing/MeshJoiner.h"

// Appends the chosen entries of one list to another one. Missing entries in both lists become `plain`.
template <class T>
static void Append(std::vector<T>& to, size_t there, const std::vector<T>& from,
                   const std::vector<uint32_t>& chosen, T plain) {
  if (to.empty() && from.empty()) return;
  to.resize(there, plain);
  for (const uint32_t index : chosen) to.push_back(index < from.size() ? from[index] : plain);
}

void MeshJoiner::Add(const Mesh& mesh, int32_t part, const Mat4& place) {
  const size_t first = _positions.size();
  const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
  std::vector<uint32_t> chosen, places(mesh.Positions().size(), UINT32_MAX);
  for (const uint32_t index : mesh.Triangles(part)) {
    if (places.at(index) == UINT32_MAX) {
      places[index] = static_cast<uint32_t>(first + chosen.size());
      chosen.push_back(index);
    }
    _triangles.push_back(places[index]);
    if (mirrored && _triangles.size() % 3 == 0)  // the last corner stays the last
      std::swap(_triangles[_triangles.size() - 3], _triangles[_triangles.size() - 2]);
  }

  for (const uint32_t index : chosen) _positions.emplace_back(place * Vec4(mesh.Positions()[index], 1));
  Append(_normals, first, mesh.Normals(), chosen, Vec3(0));
  Append(_facets, first, mesh.Facets(), chosen, Facet());
  const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
  const auto turned = [&](Vec3 normal) { return Normalize(turn * normal) * Length(normal); };
  for (size_t i = first; i < _normals.size(); ++i) _normals[i] = turned(_normals[i]);
  for (size_t i = first; i < _facets.size(); ++i) _facets[i].normal = turned(_facets[i].normal);
  Append(_colors, first, mesh.Colors(), chosen, Color32());
  Append(_uvs, first, mesh.Uvs(), chosen, Vec2(0));
  Append(_uvs2, first, mesh.Uvs2(), chosen, Vec2(0));
}

std::unique_ptr<Mesh> MeshJoiner::Take() {
  auto mesh = std::make_unique<Mesh>();
  const auto complete = [this]<class T>(std::vector<T>& list, T plain) {
    if (!list.empty()) list.resize(_positions.size(), plain);
    return std::exchange(list, {});
  };
  mesh->SetNormals(complete(_normals, Vec3(0)));
  mesh->SetColors(complete(_colors, Color32()));
  mesh->SetUvs(complete(_uvs, Vec2(0)));
  mesh->SetUvs2(complete(_uvs2, Vec2(0)));
  mesh->SetFacets(complete(_facets, Facet()));
  mesh->SetPositions(std::exchange(_positions, {}));
  mesh->SetTriangles(std::exchange(_triangles, {}));
  return mesh;
}
