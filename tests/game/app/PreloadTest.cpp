#include "game/app/phases/PhasePreloadManagerLoad.h"
#include "game/assets/AssetManager.h"
#include "tests/game/app/BootFixture.h"

namespace {

class PreloadTest : public ServedBootTest {
 protected:
  static bool HasEnded() { return Preferences::GetInt("PreloadPhase") == -1; }
};

TEST_F(PreloadTest, ACollectionIsFetchedInTheBackgroundOnce) {
  ReplaceData("BundlesToPreload",
              R"([{"name": "Places", "bundles": ["Loading_LoadingLocks", "loading_loadingarena"]},
                                            {"name": "Places", "bundles": ["loading_loadingterraces"]}])");
  Boot();
  std::vector<std::string> downloads;
  const Action<const std::string&> note(this, [&](const std::string& name) {
    if (name.starts_with("loading_")) downloads.push_back(name);
  });
  App().GetAssetManager().AddAssetDownloadCallback(note);
  App().GetEventManager().QueueEvent(PhasePreloadManagerLoad::StartPreloadingCollectionEventName, "Places");
  EXPECT_TRUE(Until(HasEnded));
  EXPECT_EQ(downloads, std::vector<std::string>({"loading_loadinglocks", "loading_loadingarena"}));
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(PreloadTest, TheBackgroundBeginsWithTheSecondMap) {
  Boot();
  EXPECT_FALSE(Until(HasEnded));
  Preferences::SetInt("HasSeenMap2", 1);
  App().GetEventManager().QueueEvent(PhasePreloadManagerLoad::StartPreloadingEventName);
  EXPECT_TRUE(Until(HasEnded));
}

}  // namespace
