#include "game/common/hexgrid/HexGridManager.h"

#include "engine/drawing/Renderer.h"
#include "engine/navigation/NavMesh.h"
#include "game/common/hexgrid/Hex.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

struct Walker : Component {
  static void Describe(Type<Walker>& type) {
    type.Base<Component>();
    type.Operation("OnGridChanged", &Walker::OnGridChanged);
  }
  void OnGridChanged() { ++changes; }
  int changes = 0;
};

class HexGridTest : public WorldTest {
 protected:
  HexGridTest() {
    square.SetPositions({{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}});
    square.SetTriangles({0, 1, 2, 2, 3, 0});
  }
  void AddFloor(Vec3 position, float width) {
    const Ref<Object> floor = Object::Create("Floor", ground);
    floor->SetLocalPlace(position, Quat(1, 0, 0, 0), Vec3(width));
    floor->Add<MeshRenderer>().SetSharedMesh(&square);
  }
  void Build() {
    ground->Add<NavMesh>();
    grid.RebuildFromNavMesh();
  }
  bool IsValidAt(Vec3 position) const { return grid.IsValid(grid.PositionToGrid(position)); }

  Mesh square;
  Ref<Object> ground = Object::Create("Ground");
  HexGridManager& grid = Object::Create("Grid")->Add<HexGridManager>();
  Object& walker = *Object::Create("Walker");
};

TEST_F(HexGridTest, EveryPointBelongsToTheNearestCenter) {
  EXPECT_TRUE(Near(grid.GridToPosition(0, 1), Vec3(0.21650635f, 0, 0.375f)));
  for (float x = -1; x < 1; x += 0.037f) {
    for (float z = -1; z < 1; z += 0.041f) {
      const Vec3 point(x, 0, z);
      const float distance = glm::distance(point, grid.SnapPositionToGrid(point + Vec3(0, 9, 0)));
      for (const Vec3& other : grid.GetNeighborPositions(point))
        ASSERT_LE(distance, glm::distance(point, other) + 1e-5f);
    }
  }
  EXPECT_EQ(grid.GridDistanceBetweenVectors(Vec3(0), grid.GridToPosition(2, -1), 9), 2);
  EXPECT_EQ(grid.GridDistanceBetweenVectors(Vec3(0), grid.GridToPosition(-20, -1), 9), 9);
}

TEST_F(HexGridTest, CellsCoverWhatCanBeReachedFromTheOrigin) {
  AddFloor(Vec3(0), 8);
  AddFloor({2, 1, 2}, 2);   // a table, too low to walk under
  AddFloor({12, 0, 0}, 6);  // an island
  Build();
  EXPECT_TRUE(IsValidAt({-3, 0, 3}));
  EXPECT_FALSE(IsValidAt({2, 0, 2}));
  EXPECT_FALSE(IsValidAt({-4.2f, 0, 0}));
  EXPECT_TRUE(NavMesh::SamplePosition({12, 0, 0}, 0.2f));
  EXPECT_FALSE(IsValidAt({12, 0, 0}));
  const float cell = 1.5f * std::sqrt(3.0f) * 0.25f * 0.25f;
  EXPECT_NEAR(static_cast<float>(grid.GetAllWorldPositions().size()) * cell, 7 * 7 - 3 * 3, 4);
  EXPECT_TRUE(problems.empty());

  grid.GridRowMax = 8;  // fewer than before, and fewer than the floor has room for
  grid.RebuildFromNavMesh();
  EXPECT_EQ(grid.GridRowMaxHalf(), 4);
  EXPECT_GT(grid.GetAllWorldPositions().size(), 50u);
  EXPECT_LE(grid.GetAllWorldPositions().size(), 64u);
}

TEST_F(HexGridTest, WhatCannotBeBuiltLeavesItEmpty) {
  AddFloor({20, 0, 0}, 8);
  Build();
  for (const int32_t rowMax : {1000, 0, -4}) {
    grid.GridRowMax = rowMax;
    grid.RebuildFromNavMesh();
    EXPECT_EQ(problems.back(), "GridManager: Invalid GridRowMax, must be Power of Two");
  }
  ASSERT_EQ(problems.size(), 4u);
  EXPECT_TRUE(problems.front().starts_with("Unable to find any possible grid units"));
  EXPECT_TRUE(grid.GetAllWorldPositions().empty());
}

TEST_F(HexGridTest, OccupantsAreFollowedUntilTheyAreGivenBack) {
  const Walker& told = walker.Add<Walker>();
  Ref<HexGridManager::Occupant> occupant = grid.CreateOccupant(walker, 1);
  EXPECT_TRUE(grid.IsOccupied({1, 0, -1}));
  EXPECT_FALSE(grid.IsOccupied({1, 0, -1}, occupant));

  walker.SetPosition({0.1f, 0, 0});
  Frames(1);
  EXPECT_EQ(told.changes, 0);
  walker.SetPosition(grid.GridToPosition(5, 0));
  Frames(2);
  EXPECT_EQ(told.changes, 1);
  EXPECT_FALSE(grid.IsOccupied(Vec3(0)));

  const Ref<HexGridManager::Reservation> kept = grid.CreateReservation(grid.GridToPosition(6, 0));
  std::vector<Ref<Object>> there;
  grid.GetOccupants({6, 0, 0}, there);
  EXPECT_EQ(there, std::vector<Ref<Object>>{&walker});
  EXPECT_EQ(grid.GridDistanceBetweenOccupants(occupant, grid.CreateOccupant(*ground, 0), 9), 5);

  Ref<HexGridManager::Occupant> copy = occupant;
  grid.ReturnOccupant(occupant);
  grid.ReturnOccupant(copy);
  EXPECT_EQ(grid.GridDistanceBetweenOccupants(occupant, occupant, 9), -1);
  EXPECT_FALSE(grid.IsOccupied({5, 0, 0}));
  EXPECT_TRUE(grid.IsOccupied({6, 0, 0}));
  EXPECT_FALSE(grid.IsOccupied({6, 0, 0}, kept));
  EXPECT_NE(grid.CreateOccupant(walker, 0), grid.CreateOccupant(walker, 0)) << "it lay in the pool twice";
}

TEST_F(HexGridTest, TheVacantCellLiesOnTheWalkersSide) {
  EXPECT_EQ(grid.GetClosestVacantNeighbor(Vec3(0)), Vec3(0));
  grid.CreateReservation(Vec3(0));
  EXPECT_EQ(grid.GetClosestVacantNeighbor(Vec3(0)), Vec3(1, 0, 0));
  EXPECT_EQ(grid.GetClosestVacantNeighbor(Vec3(0), {1, 0, 0}), Vec3(-1, 0, 0));
  grid.CreateOccupant(walker, 1);
  EXPECT_EQ(grid.GetClosestVacantNeighbor(walker, {0, 0, -1}), Vec3(-1, 0, 2));
}

TEST_F(HexGridTest, DebugTilesFollowAndGo) {
  Template tile(Layout::Read(Json::Parser::Parse(R"({"components": ["Hex"]})"), "Tile"));
  grid.OccupiedTilePrefab = grid.DestinationTilePrefab = &tile;
  grid.ShowDebug = true;
  AddFloor(Vec3(0), 8);
  Build();
  grid.CreateReservation(Vec3(0));
  grid.CreateOccupant(walker, 1);
  Frames(2);
  const std::vector<Ref<Hex>> tiles = grid.Owner().GetAllInTree<Hex>();
  ASSERT_EQ(tiles.size(), 8u);
  const auto reach = [](const Ref<Hex>& hex) {
    return hex->Owner().GetInTree<MeshRenderer>()->WorldBounds().high.z;
  };
  EXPECT_FLOAT_EQ(reach(tiles[0]), 0.25f * 0.8f);
  EXPECT_FLOAT_EQ(reach(tiles[1]), 0.25f * 0.9f);

  walker.SetPosition({30, 0, 0});
  Frames(1);
  EXPECT_EQ(grid.Owner().GetAllInTree<Hex>(true), tiles);
  EXPECT_EQ(grid.Owner().GetAllInTree<Hex>().size(), 1u) << "off the mesh they hide";
  grid.ShowDebug = false;
  Frames(1);
  EXPECT_EQ(grid.Owner().ChildCount(), 0);
}

}  // namespace
