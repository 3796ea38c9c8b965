#include "game/assets/BundledAtlasManager.h"

#include "tests/game/assets/PackagedAssets.h"

namespace {

class BundledAtlasManagerTest : public PackagedAssetsTest {
 protected:
  BundledAtlasManagerTest() {
    Add("Sheet", ".png", Image(8, 8).ToPng());
    Add("Icons", ".atlas.json", R"({"texture": "Sheet", "scale": 1, "sprites": {"key": [0, 0, 4, 4]}})");
    SetupAssets();
    atlases.Setup(assets);
  }
  void Wait() {
    for (int frames = 0; frames < 5; ++frames) {
      World::Frame(0.1f);
      assets.Update();
    }
  }

  BundledAtlasManager atlases;
};

TEST_F(BundledAtlasManagerTest, AnAtlasComesOnceAndGoesWithTheScene) {
  EXPECT_FALSE(atlases.TryGetAtlas("Icons"));
  Wait();
  const Ref<Atlas> icons = atlases.TryGetAtlas("Icons");
  ASSERT_TRUE(icons);
  EXPECT_TRUE(icons->Has("key"));
  Wait();
  EXPECT_EQ(atlases.TryGetAtlas("Icons"), icons);

  atlases.Teardown();
  Wait();
  EXPECT_FALSE(atlases.TryGetAtlas("Icons"));
  atlases.Teardown();  // while the atlas is still loading
  Wait();
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
