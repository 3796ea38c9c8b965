#include "game/assets/PreloadManager.h"

#include "tests/game/app/TestApp.h"
#include "tests/game/assets/PackagedAssets.h"

namespace {

class PreloadManagerTest : public PackagedAssetsTest {
 protected:
  PreloadManagerTest() {
    Add("A", ".txt", "a");
    Add("B", ".txt", "b");
    manifest.LoadFromBytes(Json::Compiler::Compile(
        Json::Value::Object({{"bundles", Json::Value::Object()}, {"assets", entries}})));
    app.Setup();
    app.GetAssetManager().Setup(manifest, runner, "", true, 1);
    preload.Setup();
  }
  ~PreloadManagerTest() override { app.GetAssetManager().Teardown(); }

  std::unique_ptr<PreloadTask> Load(const std::vector<std::string>& names) {
    return preload.GetTask(app, names, [this](const PreloadTask::Assets& assets) {
      arrived.clear();
      for (const AssetHandle<Asset>& asset : assets) {
        if (asset.IsLoaded()) arrived.push_back(asset.AssetName());
      }
    });
  }
  void Wait(int frames, float seconds) {
    for (int i = 0; i < frames; ++i) {
      World::Frame(seconds);
      app.Update();
    }
  }

  TestApp app;
  PreloadManager preload;
  std::vector<std::string> arrived{"nothing yet"};
};

TEST_F(PreloadManagerTest, CallsBackOnceEverythingIsThere) {
  std::unique_ptr<PreloadTask> task = Load({"A", "B", "A"});
  EXPECT_FALSE(task->Complete());
  Wait(10, 0.1f);
  EXPECT_TRUE(task->Complete());
  std::ranges::sort(arrived);
  EXPECT_EQ(arrived, std::vector<std::string>({"A", "A", "B"}));
  const PreloadTask* used = task.get();
  preload.DestroyTask(task);
  EXPECT_FALSE(task);
  task = Load({});
  EXPECT_EQ(task.get(), used) << "tasks are used again";
  EXPECT_TRUE(arrived.empty()) << "with nothing to wait for it calls at once";
  Wait(5, 20);
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(PreloadManagerTest, ATaskThatIsGivenBackTooEarlyHearsOfNothingAnyMore) {
  std::unique_ptr<PreloadTask> task = Load({"A"});
  preload.DestroyTask(task);
  EXPECT_EQ(problems, std::vector<std::string>{"Returning an incomplete task to the pool"});
  Wait(10, 0.1f);
  EXPECT_EQ(arrived, std::vector<std::string>{"nothing yet"});
}

}  // namespace
