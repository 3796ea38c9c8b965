#include "game/render/scenery/MeshCombiner.h"

#include "engine/drawing/Renderer.h"
#include "game/render/ImmediateModeRendering.h"
#include "tests/game/render/Fixtures.h"

namespace {

struct Stone {
  Vec2 place;
  Vec2 GetPosition() const { return place; }
};

struct Bird {
  Vec3 place;
  Vec3 GetPosition() const { return place; }
};

TEST(SpaceTreeTest, AFullCellIsCutAndNothingIsLost) {
  Quadtree<Stone> tree({0, 0, 10, 10});
  const auto cells = [&] {
    std::map<int32_t, int32_t> counts;
    tree.Foreach([&](int32_t cell, const Stone&) { ++counts[cell]; });
    return counts;
  };
  EXPECT_FALSE(tree.Insert({{10, 5}}));
  for (int i = 0; i < 64; ++i)
    EXPECT_TRUE(tree.Insert({{static_cast<float>(i % 8), static_cast<float>(i / 8)}}));
  EXPECT_EQ(cells().size(), 1);
  EXPECT_TRUE(tree.Insert({{5, 5}}));
  EXPECT_EQ(cells().size(), 4);
  EXPECT_EQ(tree.Query({5, 5, 2, 2}).size(), 5) << "the far edges are not in it";

  for (int i = 0; i < 200; ++i) EXPECT_TRUE(tree.Insert({{3, 3}}));
  EXPECT_EQ(tree.Query({0, 0, 10, 10}).size(), 265);

  Octree<Bird> sky({Vec3(0), Vec3(10)});
  for (int i = 0; i < 100; ++i) EXPECT_TRUE(sky.Insert({Vec3(i % 5, i / 5 % 5, i / 25) * 2.0f}));
  EXPECT_FALSE(sky.Insert({Vec3(-1)}));
  EXPECT_EQ(sky.Query({Vec3(0), Vec3(2)}).size(), 8);
}

using CellsTest = SceneTest;

TEST_F(CellsTest, TheyAreDrawnOneOverTheOther) {
  Quadtree<Stone> tree({-2, -2, 4, 4});
  for (int i = 0; i < 65; ++i) tree.Insert({{-1.5f, -1.5f}});
  tree.Insert({{1, 1}});
  const auto lines = ImmediateModeRendering::GetImmediateRenderingForLayer(Layers::Default);
  lines->BeginImmediateDraw(ImmediateModeRenderingTopology::Line);
  MeshCombiner::DrawQuadTree(tree, *lines);
  lines->EndImmediate();
  Frames(1);
  EXPECT_GT(CountPixels([](Color color) { return color.r > 0.9f && color.g < 0.1f; }), 50) << "the whole";
  EXPECT_GT(CountPixels([](Color color) { return color.g > 0.9f && color.r < 0.1f; }), 50) << "its parts";
}

// Two rows of crates that are marked as static. Some are rotated, and one is mirrored.
class MeshCombinerTest : public SceneTest {
 protected:
  MeshCombinerTest() {
    ShowLayout(R"({"children": [{"name": "Sun", "rotation": [35, 60, 0], "components": ["Light"]}]})");
    for (int i = 0; i < 6; ++i) {
      const std::string place = std::to_string(i % 3 * 1.6f - 1.6f) + ", 0, " + std::to_string(i / 3 * 2 - 1);
      ShowLayout(R"({"use": "Props/crate", "tag": "StaticGeo", "position": [)" + place +
                 R"(], "rotation": [0, )" + std::to_string(i * 25) + R"(, 0], "scale": [)" +
                 (i == 2 ? "-1" : "1") + ", 1, 1]}");
    }
  }
  static void Combine(int32_t options) {
    Routine combining = MeshCombiner::Combine(options, "StaticGeo");
    float last = 0;
    while (combining.Step()) last = combining.Yielded().value_or(-1);
    EXPECT_EQ(last, 1);
  }
  static size_t Drawn() { return World::FindAll<MeshRenderer>().size(); }
};

TEST_F(MeshCombinerTest, WhatIsCombinedLooksAsItDid) {
  Frames(1);
  const Image before = Picture();
  Combine(MeshCombiner::OnlyStaticMeshes | MeshCombiner::DestroyOldMeshes | MeshCombiner::CombineNearObjects);
  Frames(1);
  EXPECT_EQ(Drawn(), 1);
  const Image after = Picture();
  int32_t different = 0, empty = 0;
  for (int32_t y = 0; y < before.height; ++y) {
    for (int32_t x = 0; x < before.width; ++x) {
      const Color a = before.At(x, y), b = after.At(x, y);
      different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 0.06f;
      empty += a.r > 0.99f;
    }
  }
  EXPECT_LT(different, 40);
  EXPECT_LT(empty, before.width * before.height * 9 / 10) << "there was something to see";
}

TEST_F(MeshCombinerTest, WhatIsAloneOrLooksOtherwiseStaysAsItIs) {
  const std::vector<Ref<Object>> crates = Object::FindAllWithTag("StaticGeo");
  crates[0]->Get<MeshRenderer>()->castsShadows = false;
  Properties block;
  block.SetFloat("_Rim", 1);
  crates[1]->Get<MeshRenderer>()->SetBlock(block);
  for (size_t i = 2; i < 5; ++i) Object::Destroy(crates[i]);
  Combine(MeshCombiner::OnlyStaticMeshes);
  EXPECT_EQ(Drawn(), 3);
  EXPECT_FALSE(Object::Find("Combined Solid"));
}

}  // namespace
