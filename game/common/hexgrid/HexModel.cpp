#include "game/common/hexgrid/HexModel.h"

#include "engine/drawing/Renderer.h"

static const Json::Registered<HexModel> registered;

void HexModel::Describe(Type<HexModel>& type) {
  type.Base<Component>();
  type.Field("GridSize", &HexModel::GridSize);
}

// A fan around the last vertex. Red tells how close a point is to the rim.
std::unique_ptr<Mesh> HexModel::CreateHexMesh(float size) {
  const float half = size / 2, halfWidth = std::sqrt(size * size - half * half);
  const Color32 rim{255, 0, 0, 255}, middle{0, 0, 0, 255};
  auto mesh = std::make_unique<Mesh>();
  mesh->SetName("Hex Mesh");
  mesh->SetPositions({{0, 0, -size},
                      {halfWidth, 0, -half},
                      {halfWidth, 0, half},
                      {0, 0, size},
                      {-halfWidth, 0, half},
                      {-halfWidth, 0, -half},
                      {0, 0, 0}});
  mesh->SetColors({rim, rim, rim, rim, rim, rim, middle});
  mesh->SetUvs({{0.5f, 1}, {1, 0.75f}, {1, 0.25f}, {0.5f, 0}, {0, 0.25f}, {0, 0.75f}, {0.5f, 0.5f}});
  mesh->SetNormals(std::vector<Vec3>(7, Vec3(0, 1, 0)));
  mesh->SetTriangles({0, 6, 1, 1, 6, 2, 2, 6, 3, 3, 6, 4, 4, 6, 5, 5, 6, 0});
  return mesh;
}

void HexModel::OnFirstFrame() {
  Owner().Get<MeshRenderer>()->SetOwnMesh(CreateHexMesh(GridSize));
}
