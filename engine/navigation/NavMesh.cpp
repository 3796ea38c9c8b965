#include "engine/navigation/NavMesh.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/drawing/Renderer.h"

static const Json::Registered<NavMesh> registered;

namespace {

constexpr float cellHeight = 0.05f;
constexpr int cornersOfAPolygon = 6;

std::vector<const NavMesh*> meshesOn;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// Triangles in the world.
struct Ground {
  std::vector<Vec3> corners;
  std::vector<int> triangles;
};

Ground GroundBelow(const Object& root) {
  Ground ground;
  for (const Ref<MeshRenderer>& renderer : root.GetAllInTree<MeshRenderer>()) {
    const Ref<Mesh> mesh = renderer->SharedMesh();
    if (!mesh) continue;
    const auto first = static_cast<uint32_t>(ground.corners.size());
    for (const Vec3& position : mesh->Positions())
      ground.corners.push_back(renderer->Owner().ToWorld(position));
    for (int32_t part = 0; part < mesh->PartCount(); ++part) {
      for (const uint32_t index : mesh->Triangles(part))
        ground.triangles.push_back(static_cast<int>(first + index));
    }
  }
  return ground;
}

// The ground as columns of cells, reduced to those where the agent can stand. Null if that fails.
Owned<rcCompactHeightfield> WalkableCells(rcContext& context, const Ground& ground, const NavMesh& agent) {
  const float* corners = &ground.corners.front().x;
  const auto cornerCount = static_cast<int>(ground.corners.size());
  const auto triangleCount = static_cast<int>(ground.triangles.size() / 3);
  const auto height = static_cast<int>(std::ceil(agent.agentHeight / cellHeight));
  const auto climb = static_cast<int>(agent.stepHeight / cellHeight);
  const auto radius = static_cast<int>(std::ceil(agent.agentRadius / agent.cellSize));

  Vec3 low, high;
  int columns = 0, rows = 0;
  rcCalcBounds(corners, cornerCount, &low.x, &high.x);
  high.y += agent.agentHeight;
  rcCalcGridSize(&low.x, &high.x, agent.cellSize, &columns, &rows);

  std::vector<unsigned char> areas(triangleCount);
  rcMarkWalkableTriangles(&context, agent.maxSlope, corners, cornerCount, ground.triangles.data(),
                          triangleCount, areas.data());
  const Owned<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
  Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  bool fine =
      rcCreateHeightfield(&context, *solid, columns, rows, &low.x, &high.x, agent.cellSize, cellHeight) &&
      rcRasterizeTriangles(&context, corners, cornerCount, ground.triangles.data(), areas.data(),
                           triangleCount, *solid, climb);
  if (fine) {
    rcFilterLowHangingWalkableObstacles(&context, climb, *solid);
    rcFilterLedgeSpans(&context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);
    fine = rcBuildCompactHeightfield(&context, height, climb, *solid, *open) &&
           rcErodeWalkableArea(&context, radius, *open);
  }
  if (!fine) open.reset();
  return open;
}

std::shared_ptr<dtNavMesh> MeshOf(const rcPolyMesh& polygons, const rcPolyMeshDetail& detail,
                                  const NavMesh& agent) {
  const std::vector<unsigned short> walkable(polygons.npolys, 1);
  dtNavMeshCreateParams tile{};
  tile.verts = polygons.verts;
  tile.vertCount = polygons.nverts;
  tile.polys = polygons.polys;
  tile.polyAreas = polygons.areas;
  tile.polyFlags = walkable.data();
  tile.polyCount = polygons.npolys;
  tile.nvp = polygons.nvp;
  tile.detailMeshes = detail.meshes;
  tile.detailVerts = detail.verts;
  tile.detailVertsCount = detail.nverts;
  tile.detailTris = detail.tris;
  tile.detailTriCount = detail.ntris;
  tile.walkableHeight = agent.agentHeight;
  tile.walkableRadius = agent.agentRadius;
  tile.walkableClimb = agent.stepHeight;
  rcVcopy(tile.bmin, polygons.bmin);
  rcVcopy(tile.bmax, polygons.bmax);
  tile.cs = polygons.cs;
  tile.ch = polygons.ch;
  tile.buildBvTree = true;

  unsigned char* bytes = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&tile, &bytes, &size)) return nullptr;
  std::shared_ptr<dtNavMesh> mesh(dtAllocNavMesh(), dtFreeNavMesh);
  if (dtStatusSucceed(mesh->init(bytes, size, DT_TILE_FREE_DATA))) return mesh;
  dtFree(bytes);
  return nullptr;
}

std::shared_ptr<dtNavMesh> Build(const Ground& ground, const NavMesh& agent) {
  constexpr int smallestRegion = 8, mergedRegion = 400;  // in cells
  constexpr float edgeError = 1.3f;
  rcContext context(false);
  const Owned<rcCompactHeightfield> cells = WalkableCells(context, ground, agent);
  const Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
  const Owned<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
  const Owned<rcPolyMeshDetail> detail(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
  const bool fine =
      cells && rcBuildDistanceField(&context, *cells) &&
      rcBuildRegions(&context, *cells, 0, smallestRegion, mergedRegion) &&
      rcBuildContours(&context, *cells, edgeError, 0, *outlines) && outlines->nconts > 0 &&
      rcBuildPolyMesh(&context, *outlines, cornersOfAPolygon, *polygons) &&
      rcBuildPolyMeshDetail(&context, *polygons, *cells, agent.cellSize * 6, cellHeight, *detail);
  return fine ? MeshOf(*polygons, *detail, agent) : nullptr;
}

}  // namespace

void NavMesh::Describe(Type<NavMesh>& type) {
  type.Base<Component>();
  type.Field("agentRadius", &NavMesh::agentRadius);
  type.Field("agentHeight", &NavMesh::agentHeight);
  type.Field("stepHeight", &NavMesh::stepHeight);
  type.Field("maxSlope", &NavMesh::maxSlope);
  type.Field("cellSize", &NavMesh::cellSize);
}

bool NavMesh::Bake() {
  constexpr int searchedPolygons = 256;
  _query.reset();
  const Ground ground = GroundBelow(Owner());
  _mesh = ground.triangles.empty() || cellSize <= 0 ? nullptr : Build(ground, *this);
  if (!_mesh) return false;
  _query.reset(dtAllocNavMeshQuery(), dtFreeNavMeshQuery);
  _query->init(_mesh.get(), searchedPolygons);
  return true;
}

std::optional<Vec3> NavMesh::Nearest(Vec3 point, float reach) const {
  if (!_query) return std::nullopt;
  const Vec3 around(reach);
  const dtQueryFilter anyArea;
  dtPolyRef polygon = 0;
  Vec3 nearest;
  _query->findNearestPoly(&point.x, &around.x, &anyArea, &polygon, &nearest.x);
  return polygon ? std::optional(nearest) : std::nullopt;
}

std::optional<Vec3> NavMesh::SamplePosition(Vec3 point, float maxDistance) {
  std::optional<Vec3> best;
  for (const NavMesh* mesh : meshesOn) {
    const std::optional<Vec3> found = mesh->Nearest(point, maxDistance);
    if (!found || glm::distance(*found, point) > maxDistance) continue;
    best = found;
    maxDistance = glm::distance(*found, point);
  }
  return best;
}

void NavMesh::OnSwitchedOn() {
  meshesOn.push_back(this);
}

void NavMesh::OnSwitchedOff() {
  std::erase(meshesOn, this);
}
